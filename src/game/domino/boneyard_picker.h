#pragma once

#include "engine/scene/component.h"
#include "room/domino_game_room_update_processor.h"

namespace client {

class DominoBaseGameActions;
class SoundsAndVibrations;
class TileController;

/// Draws a tile from the boneyard when the player taps it. If the server has sent the tiles in advance, the tile moves
/// to the hand immediately, before the server confirms the draw.
///
/// Must be attached to the node of a TileController.
class BoneyardPicker : public Attachment, public IDominoTilesActionsHandler {
 public:
  void PickAt(Point stagePoint);

  void OnCreate() override;

  void OnPostTilesAction() override { StartSendingPicks(); }  // the update may have confirmed the previous pick

 private:
  Task<> DrawFrom(int slot);
  void StartSendingPicks();
  Task<> SendPicksOneByOne();

  Inject<DominoBaseGameActions> _gameActions;
  Inject<DominoGameRoomUpdateProcessor> _processor;
  Inject<SoundsAndVibrations> _sounds;
  TileController* _tileController = nullptr;
  bool _isSendingPicks = false;
};

}  // namespace client
