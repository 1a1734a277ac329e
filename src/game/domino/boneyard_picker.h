#pragma once

#include "engine/scene/component.h"
#include "room/domino_game_room_update_processor.h"

namespace client {

class DominoBaseGameActions;
class SoundsAndVibrations;
class TileController;

/// Draws from the boneyard where the player taps it. What is known already comes at once, and the server learns of it
/// one after the other.
///
/// It stands in the TileController.
class BoneyardPicker : public Attachment, public IDominoTilesActionsHandler {
 public:
  void PickAt(Point finger);

  void OnCreate() override;

  void OnPostTilesAction() override { SendPicks(); }

 private:
  Task<> DrawFrom(int slot);
  void SendPicks();
  Task<> SendPicksOneByOne();

  Inject<DominoBaseGameActions> _gameActions;
  Inject<DominoGameRoomUpdateProcessor> _processor;
  Inject<SoundsAndVibrations> _sounds;
  TileController* _tiles = nullptr;
  bool _isSendingPicks = false;
};

}  // namespace client
