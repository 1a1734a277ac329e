#include "boneyard_picker.h"

#include "room/domino_game_actions.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "tile_controller.h"

namespace client {

void BoneyardPicker::OnCreate() {
  _tileController = GetNode().Find<TileController>();
  _processor->TilesActionsHandlers.Add(this);
}

void BoneyardPicker::PickAt(Point stagePoint) {
  BoneyardTilesZone& boneyard = _tileController->BoneyardZone();
  Tile* tile = boneyard.CanSelectTile() ? _tileController->FindAt<Tile>(stagePoint) : nullptr;
  if (!tile) {
    return;
  }
  if (_tileController->BoneyardSpeculativeDrawMode()) {
    if (_tileController->TrySpeculativeBoneyardPick(boneyard.SlotIndexOf(*tile))) {
      _sounds->Play(SoundType::DominoBoneyardSelect);
      StartSendingPicks();
    }
  } else if (std::optional<int> slot = boneyard.TrySelectTile(*tile)) {
    _sounds->Play(SoundType::DominoBoneyardSelect);
    Start(DrawFrom(*slot));
  }
}

/// Asks the server for a tile. The tile moves to the hand later, when an update confirms the draw.
Task<> BoneyardPicker::DrawFrom(int slot) {
  co_await _gameActions->DrawBoneyard(slot);
  _tileController->BoneyardZone().UnlockTileSelection();
}

void BoneyardPicker::StartSendingPicks() {
  if (!_isSendingPicks) {
    Start(SendPicksOneByOne());
  }
}

/// Sends the picks in the order of the taps, because the hand already shows the tiles in this order. SlotToSend returns
/// the next pick only after an update has confirmed the previous one. OnPostTilesAction then continues.
Task<> BoneyardPicker::SendPicksOneByOne() {
  constexpr double RetryDelaySeconds = 0.5;
  _isSendingPicks = true;
  while (std::optional<int> slot = _tileController->Picks().SlotToSend()) {
    if (co_await _gameActions->DrawBoneyard(*slot)) {
      _tileController->Picks().MarkSent(*slot);
    } else {
      co_await Delay(RetryDelaySeconds);
    }
  }
  _isSendingPicks = false;
}

}  // namespace client
