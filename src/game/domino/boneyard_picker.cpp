#include "boneyard_picker.h"

#include "room/domino_game_actions.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "tile_controller.h"

namespace client {

void BoneyardPicker::OnCreate() {
  _tiles = GetNode().Find<TileController>();
  _processor->TilesActionsHandlers.Add(this);
}

void BoneyardPicker::PickAt(Point finger) {
  BoneyardTilesZone& boneyard = _tiles->BoneyardZone();
  Tile* tile = boneyard.CanSelectTile() ? _tiles->FindAt<Tile>(finger) : nullptr;
  bool isKnown = _tiles->BoneyardSpeculativeDrawMode();
  std::optional<int> slot = tile ? boneyard.TrySelectTile(*tile, isKnown) : std::nullopt;
  if (!slot || (isKnown && !_tiles->TrySpeculativeBoneyardPick(*slot))) {
    return;
  }
  _sounds->Play(SoundType::DominoBoneyardSelect);
  if (isKnown) {
    SendPicks();
  } else {
    Start(DrawFrom(*slot));
  }
}

/// The tile moves when the server says so.
Task<> BoneyardPicker::DrawFrom(int slot) {
  co_await _gameActions->DrawBoneyard(slot);
  _tiles->BoneyardZone().UnlockTileSelection();
}

void BoneyardPicker::SendPicks() {
  if (!_isSendingPicks) {
    Start(SendPicksOneByOne());
  }
}

/// The next one has to wait until the server has confirmed the one before.
Task<> BoneyardPicker::SendPicksOneByOne() {
  constexpr double SecondsAfterRefusal = 0.5;
  _isSendingPicks = true;
  while (std::optional<int> slot = _tiles->PeekNextUnconfirmedUnsentBoneyardPickedTile()) {
    if (co_await _gameActions->DrawBoneyard(*slot)) {
      _tiles->MarkSpeculativeBoneyardPickSent(*slot);
    } else {
      co_await Delay(SecondsAfterRefusal);
    }
  }
  _isSendingPicks = false;
}

}  // namespace client
