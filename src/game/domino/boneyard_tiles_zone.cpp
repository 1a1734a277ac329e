#include "boneyard_tiles_zone.h"

#include "domino_presets_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void BoneyardTilesZone::OnCreate() {
  _processor->TilesActionsHandlers.Add(this);
  _presentedRoom->Updated.Add(this, &BoneyardTilesZone::HideIfNotInGame);
  SetActive(false);
}

void BoneyardTilesZone::Init(const std::vector<bool>& emptySlots) {
  Clear(false, true);
  _slots.assign(emptySlots.size(), nullptr);
  auto count = static_cast<int>(_slots.size());
  _rowCount = std::max(1, (count + _maxColumns - 1) / _maxColumns);
  _columnCount = (count + _rowCount - 1) / _rowCount;
  GetNode().SetSize(Width, 2 * _margin + static_cast<float>(_columnCount) * _step->x);
  GetNode().SetSize(Height, 2 * _margin + static_cast<float>(_rowCount) * _step->y);
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    if (!emptySlots[i]) {
      _slots[i] = &Make<Tile>(GetNode());
      Insert(*_slots[i], _tiles.size());
      _slots[i]->SetTargetPose(GetTilePose(static_cast<int>(i)));
      _slots[i]->Settle();
    }
  }
  SetOpenProgress(_openProgress);  // the size may have changed
}

Pose BoneyardTilesZone::GetTilePose(int slot) const {
  Vector position{(static_cast<float>(slot % _columnCount) - static_cast<float>(_columnCount - 1) / 2) * _step->x,
                  (static_cast<float>(slot / _columnCount) - static_cast<float>(_rowCount - 1) / 2) * _step->y, 0};
  return {position, Rotation::Around({0, 1, 0}, 180), _tileScale};
}

int BoneyardTilesZone::SlotIndexOf(const Tile* tile) const {
  auto slot = tile ? std::ranges::find(_slots, tile) : _slots.end();
  return slot == _slots.end() ? -1 : static_cast<int>(slot - _slots.begin());
}

// Opening and closing.

void BoneyardTilesZone::UpdatePosition() {
  if (bool hasHandMoved = _handAnchor.HasMovedSinceLastCall(GetStage());
      _counterAnchor.HasMovedSinceLastCall(GetStage()) || hasHandMoved) {
    SetOpenProgress(_openProgress);
  }
}

void BoneyardTilesZone::SetOpenProgress(float progress) {
  constexpr float ClosedScale = 0.1f;
  constexpr float Gap = 44;
  _openProgress = progress;
  Pose openPose = GetSpace().PoseUnderFinger(_handAnchor.Position(), _height);
  openPose.position = openPose({0, -GetNode().Size(Height) / 2 - Gap, 0});
  Pose closedPose = GetSpace().PoseUnderFinger(_counterAnchor.Position(), _height);
  closedPose.scale *= ClosedScale;
  SetPose(Mix(closedPose, openPose, progress));
}

void BoneyardTilesZone::SetBoneyardShown(bool isShown) {
  constexpr float AnimationSeconds = 0.35f;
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
  _openMotion.Kill();
  _openMotion = Play(AnimateValue(_openProgress, isShown ? 1.0f : 0.0f, AnimationSeconds,
                                  [this](float progress) { SetOpenProgress(progress); }));
  _openMotion.Then([this] { OnAnimationFinished(); });
}

/// Called when the boneyard has finished opening or closing.
void BoneyardTilesZone::OnAnimationFinished() {
  SetActive(_isShown);
  if (_isShown) {
    _sounds->Play(SoundType::DominoBoneyardShowEnd);
  }
}

void BoneyardTilesZone::HideIfNotInGame() {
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

// Drawing tiles.

std::optional<int> BoneyardTilesZone::TrySelectTile(Tile& tile, bool isSpeculative) {
  int slot = SlotIndexOf(&tile);
  if (slot < 0) {
    return {};
  }
  if (!isSpeculative) {
    _pickedTile = &tile;
    _isSelectionLocked = true;
    Pose pressedPose = GetTilePose(slot);
    pressedPose.scale *= _pickedTileRelativeScale;
    tile.SetTargetPose(pressedPose);
    tile.SetBoneyardPickPending(true);
  }
  return slot;
}

void BoneyardTilesZone::UnlockTileSelection() {
  _isSelectionLocked = false;
  Tile* tile = std::exchange(_pickedTile, {}).Get();
  if (int slot = SlotIndexOf(tile); slot >= 0) {
    tile->SetTargetPose(GetTilePose(slot));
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
