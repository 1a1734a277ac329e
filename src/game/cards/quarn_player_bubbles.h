#pragma once

#include "game/table/player_frame_component.h"
#include "room/room_data_model.h"

namespace client {

/// Lets the player whose frame is around it say what he does in the card game.
class QuarnPlayerBubbles : public Attachment {
 public:
  void OnCreate() override;

 private:
  void Show(const data::RoomUpdatePlayerData* player);

  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  bool _isOut = false;  // and has said so
};

}  // namespace client
