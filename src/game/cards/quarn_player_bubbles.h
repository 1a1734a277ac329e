#pragma once

#include "game/table/player_frame_component.h"
#include "room/room_data_model.h"

namespace client {

/// Shows a speech bubble when a player takes cards, passes or has no cards left. Must be attached to the node of that
/// player's PlayerFrameComponent.
class QuarnPlayerBubbles : public Attachment {
 public:
  void OnCreate() override;

 private:
  void Show(const data::RoomUpdatePlayerData* player);

  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  bool _isOut = false;  // so that the bubble is shown only once
};

}  // namespace client
