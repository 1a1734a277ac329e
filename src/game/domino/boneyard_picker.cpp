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
  bool isSpeculative = _tileController->BoneyardSpeculativeDrawMode();
  std::optional<int> slot = boneyard.TrySelectTile(*tile, /*movesToHandImmediately=*/isSpeculative);
  if (!slot) {
    return;
  }
  if (!isSpeculative) {
    _sounds->Play(SoundType::DominoBoneyardSelect);
    Start(DrawFrom(*slot));
  } else if (_tileController->TrySpeculativeBoneyardPick(*slot)) {
    _sounds->Play(SoundType::DominoBoneyardSelect);
    StartSendingPicks();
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

/// Sends the oldest pick until the server accepts it. The next pick is only sent when an update has confirmed this one.
/// Otherwise, it could overtake a failed pick and get the tile that the hand shows for that one.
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
