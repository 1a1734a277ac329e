#include "boneyard_tiles_zone.h"

#include "domino_presets_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void BoneyardTilesZone::OnCreate() {
  _processor->TilesActionsHandlers.Add(this);
  _presentedRoom->Updated.Add(this, &BoneyardTilesZone::HideWithoutGame);
  SetActive(false);
}

void BoneyardTilesZone::Init(const std::vector<bool>& emptySlots) {
  Clear(false, true);
  _slots.assign(emptySlots.size(), nullptr);
  auto count = static_cast<int>(_slots.size());
  _rows = std::max(1, (count + _mostColumns - 1) / _mostColumns);
  _columns = (count + _rows - 1) / _rows;
  GetNode().SetSize(Width, 2 * _margin + static_cast<float>(_columns) * _step->x);
  GetNode().SetSize(Height, 2 * _margin + static_cast<float>(_rows) * _step->y);
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    if (!emptySlots[i]) {
      _slots[i] = &Make<Tile>(GetNode());
      Insert(*_slots[i], _tiles.size());
      _slots[i]->SetGoal(PlaceOf(static_cast<int>(i)));
      _slots[i]->Settle();
    }
  }
  Open(_openShare);  // it may have another size
}

Pose BoneyardTilesZone::PlaceOf(int slot) const {
  Vector place{(static_cast<float>(slot % _columns) - static_cast<float>(_columns - 1) / 2) * _step->x,
               (static_cast<float>(slot / _columns) - static_cast<float>(_rows - 1) / 2) * _step->y, 0};
  return {place, Rotation::Around({0, 1, 0}, 180), _tileScale};
}

int BoneyardTilesZone::IndexOfSlot(const Tile* tile) const {
  auto slot = tile ? std::ranges::find(_slots, tile) : _slots.end();
  return slot == _slots.end() ? -1 : static_cast<int>(slot - _slots.begin());
}

// To be seen or not.

void BoneyardTilesZone::KeepPlace() {
  if (bool hasHandMoved = _hand.HasMoved(GetStage()); _counter.HasMoved(GetStage()) || hasHandMoved) {
    Open(_openShare);
  }
}

void BoneyardTilesZone::Open(float share) {
  constexpr float Closed = 0.1f;  // of its size
  constexpr float Gap = 44;
  _openShare = share;
  Pose open = GetSpace().Raise(_hand.Place(), _height);
  open.position = open({0, -GetNode().Size(Height) / 2 - Gap, 0});
  Pose inCounter = GetSpace().Raise(_counter.Place(), _height);
  inCounter.scale *= Closed;
  SetPose(Mix(inCounter, open, share));
}

void BoneyardTilesZone::SetBoneyardShown(bool isShown) {
  constexpr float Seconds = 0.35f;
  if (std::exchange(_isShown, isShown) == isShown) {
    return;
  }
  if (isShown) {
    SetActive(true);
    UnlockTileSelection();
    Opened.Raise();
  }
  _sounds->PlayDelayedSound(isShown ? SoundType::DominoBoneyardShowStart : SoundType::DominoBoneyardHide,
                            isShown ? 0.06 : 0.14);
  _opening.Kill();
  _opening = Play(Count(_openShare, isShown ? 1.0f : 0.0f, Seconds, [this](float share) { Open(share); }));
  _opening.Then([this] { OnOpened(); });
}

/// Or closed.
void BoneyardTilesZone::OnOpened() {
  SetActive(_isShown);
  if (_isShown) {
    _sounds->Play(SoundType::DominoBoneyardShowEnd);
  }
}

void BoneyardTilesZone::HideWithoutGame() {
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  if (!update || !update->GameData || update->IsGameOver()) {
    SetBoneyardShown(false);
  }
}

void BoneyardTilesZone::OnBoneyardDraw(std::int64_t playerId, int, const std::optional<data::DominoTileSchema>&,
                                       data::DominoRoomPlayerGameplayState playerState) {
  SetBoneyardShown(playerId == _room->SelfPlayerId() &&
                   playerState == data::DominoRoomPlayerGameplayState::BoneyardDrawer);
}

// Tiles that are drawn.

std::optional<int> BoneyardTilesZone::TrySelectTile(Tile& tile, bool speculativeDraw) {
  int slot = IndexOfSlot(&tile);
  if (slot < 0) {
    return {};
  }
  if (!speculativeDraw) {
    _pickedTile = &tile;
    _isLocked = true;
    Pose pressed = PlaceOf(slot);
    pressed.scale *= _pickedTileRelativeScale;
    tile.SetGoal(pressed);
    tile.SetBoneyardPickPending(true);
  }
  return slot;
}

void BoneyardTilesZone::UnlockTileSelection() {
  _isLocked = false;
  Tile* tile = std::exchange(_pickedTile, {}).Get();
  if (int slot = IndexOfSlot(tile); slot >= 0) {
    tile->SetGoal(PlaceOf(slot));
    tile->SetBoneyardPickPending(false);
  }
}

Tile* BoneyardTilesZone::PickTile(int index) {
  Tile* tile = index >= 0 && index < std::ssize(_slots)
                   ? std::exchange(_slots[static_cast<std::size_t>(index)], nullptr)
                   : nullptr;
  if (tile) {
    Remove(*tile);
    tile->SetBoneyardPickPending(false);
    _sounds->PlayDelayedSound(SoundType::DominoOnBoneyardDraw,
                              _presets->TilesMovementPresets.BoneyardAnimation.Duration);
  }
  return tile;
}

}  // namespace client
