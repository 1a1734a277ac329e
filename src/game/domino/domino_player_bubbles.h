#pragma once

#include "game/table/player_frame_component.h"
#include "room/domino_game_room_update_processor.h"

namespace client {

class ProcessingGameActionsQueue;

/// Shows a speech bubble when a player passes. Must be attached to the node of that player's PlayerFrameComponent.
class DominoPlayerBubbles : public Attachment, public IDominoRoomStateActionsHandler {
 public:
  void OnCreate() override;
  void OnPlayerPassed(std::int64_t playerId) override;

 private:
  void CancelShowingPass();

  Inject<DominoGameRoomUpdateProcessor> _processor;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<RoomDataModel> _room;
  Inject<SoundsAndVibrations> _sounds;
  PlayerFrameComponent* _frame = nullptr;
};

}  // namespace client
