/*
 * Lays out the undrawn tiles in a centred grid and opens or closes it by moving the whole zone
 * between two anchors. Init fills the slots, and a drawn tile leaves a null behind, so the slot
 * numbers of the others stay valid. TrySelectTile locks the selection for a tapped tile, and
 * UnlockTileSelection ends the lock and restores the tile if it is still in its slot. Draw events
 * and room updates lead to SetBoneyardShown, whose animation feeds `_openProgress` to UpdatePose.
 */
#include "boneyard_tiles_zone.h"

#include "domino_presets_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void BoneyardTilesZone::OnCreate() {
  _processor->TilesActionsHandlers.Add(this);
  _presentedRoom->Updated.Add(this, &BoneyardTilesZone::HideIfNotInGame);
  // Matches the initial `_isShown`, since SetBoneyardShown(false) would return early here.
  SetActive(false);
}

void BoneyardTilesZone::Init(const std::vector<bool>& emptySlots) {
  Clear(ClearAnimation::None);
  // Must come before the loop, because GetTilePose divides by the column count set here.
  SetSlotCount(static_cast<int>(emptySlots.size()));
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    if (!emptySlots[i]) {
      auto& tile = Make<Tile>(GetNode());
      Insert(tile, _tiles.size());
      tile.SetTargetPose(GetTilePose(static_cast<int>(i)));
      tile.Settle();
      _slots[i] = &tile;
    }
  }
  UpdatePose();  // the size may have changed
}

/// Uses as few rows as possible, and distributes the slots evenly among them.
void BoneyardTilesZone::SetSlotCount(int count) {
  _slots.assign(static_cast<std::size_t>(count), nullptr);
  // Both divisions round up. With at most 7 columns, 15 slots need 21 / 7 = 3 rows, and then 17 /
  // 3 = 5 columns, not rows of 7, 7 and 1. The minimum of 1 keeps the next divisor above zero when
  // there are no slots.
  _rowCount = std::max(1, (count + _maxColumns - 1) / _maxColumns);
  _columnCount = (count + _rowCount - 1) / _rowCount;
  GetNode().SetSize(Width, 2 * _margin + static_cast<float>(_columnCount) * _step->x);
  GetNode().SetSize(Height, 2 * _margin + static_cast<float>(_rowCount) * _step->y);
}

Pose BoneyardTilesZone::GetTilePose(int slot) const {
  int row = slot / _columnCount;
  int column = slot % _columnCount;
  // Five columns give offsets from -2 to 2, and four give -1.5 to 1.5, so the grid stays centred
  // on the zone.
  float columnsFromCentre = static_cast<float>(column) - static_cast<float>(_columnCount - 1) / 2;
  float rowsFromCentre = static_cast<float>(row) - static_cast<float>(_rowCount - 1) / 2;
  Rotation faceDown = Rotation::Around({0, 1, 0}, 180);
  return {{columnsFromCentre * _step->x, rowsFromCentre * _step->y, 0}, faceDown, _tileScale};
}

int BoneyardTilesZone::SlotIndexOf(const Tile& tile) const {
  auto slot = std::ranges::find(_slots, &tile);
  return slot == _slots.end() ? -1 : static_cast<int>(slot - _slots.begin());
}

// Opening and closing.

void BoneyardTilesZone::UpdatePosition() {
  // Both anchors are asked before the test, because `||` would skip the second call whenever the
  // hand has moved.
  bool hasHandMoved = _handAnchor.HasMovedSinceLastCall(GetStage());
  bool hasTileCountMoved = _tileCountAnchor.HasMovedSinceLastCall(GetStage());
  if (hasHandMoved || hasTileCountMoved) {
    UpdatePose();
  }
}

/// Places the boneyard between its closed and its open pose, according to `_openProgress`.
void BoneyardTilesZone::UpdatePose() {
  constexpr float ClosedScale = 0.1f;
  constexpr float GapAboveHand = 44;
  Vector centreAboveHand{0, -GetNode().Size(Height) / 2 - GapAboveHand, 0};
  Pose handPose = GetSpace().PoseAtStagePoint(_handAnchor.Position(), _height);
  Pose openPose{handPose(centreAboveHand), handPose.rotation, handPose.scale};
  Pose closedPose = GetSpace().PoseAtStagePoint(_tileCountAnchor.Position(), _height);
  closedPose.scale *= ClosedScale;
  SetPose(Mix(closedPose, openPose, _openProgress));
}

void BoneyardTilesZone::SetBoneyardShown(bool isShown) {
  constexpr float AnimationSeconds = 0.35f;
  if (_isShown == isShown) {
    return;
  }
  _isShown = isShown;
  if (isShown) {
    SetActive(true);
    UnlockTileSelection();
    Opened.Raise();
    _sounds->PlayDelayedSound(SoundType::DominoBoneyardShowStart, 0.06);
  } else {
    _sounds->PlayDelayedSound(SoundType::DominoBoneyardHide, 0.14);
  }
  _openMotion.Kill();
  // Starts from the current progress, so closing a half-open boneyard continues from 0.5 without a
  // jump, though it still takes the full duration.
  _openMotion = Play(AnimateValue(_openProgress, isShown ? 1.0f : 0.0f, AnimationSeconds, [this](float progress) {
    _openProgress = progress;
    UpdatePose();
  }));
  _openMotion.Then([this] { OnAnimationFinished(); });
}

/// Called when the boneyard has finished opening or closing.
void BoneyardTilesZone::OnAnimationFinished() {
  // Deactivates the zone only now, so that the closing animation remains visible.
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
  // The boneyard stays open only if the local player drew and must draw again. A draw by anyone
  // else closes it.
  bool hasToDrawAgain = playerState == data::DominoRoomPlayerGameplayState::BoneyardDrawer;
  SetBoneyardShown(playerId == _room->SelfPlayerId() && hasToDrawAgain);
}

// Drawing tiles.

std::optional<int> BoneyardTilesZone::TrySelectTile(Tile& tile) {
  // Does not test the lock itself, so callers check CanSelectTile first, as PickAt does.
  int slot = SlotIndexOf(tile);
  if (slot < 0) {
    return {};
  }
  _pickedTile = &tile;
  _isSelectionLocked = true;
  Pose pressedPose = GetTilePose(slot);
  pressedPose.scale *= _pickedTileRelativeScale;
  tile.SetTargetPose(pressedPose);
  tile.SetBoneyardPickPending(true);
  return slot;
}

void BoneyardTilesZone::UnlockTileSelection() {
  _isSelectionLocked = false;
  Tile* tile = _pickedTile.Get();
  _pickedTile = {};
  // PickTile has already emptied the slot of a confirmed draw, so the search gives -1 and the tile
  // keeps its new target pose.
  int slot = tile ? SlotIndexOf(*tile) : -1;
  if (slot >= 0) {  // still in the boneyard, for example because the server has rejected the draw
    tile->SetTargetPose(GetTilePose(slot));
    tile->SetBoneyardPickPending(false);
  }
}

Tile* BoneyardTilesZone::PickTile(int slot) {
  if (slot < 0 || slot >= std::ssize(_slots)) {
    return nullptr;
  }
  // Empties the slot while taking the tile, so a second call for the same slot returns null and
  // plays no sound.
  Tile* tile = std::exchange(_slots[static_cast<std::size_t>(slot)], nullptr);
  if (tile) {
    Remove(*tile);
    tile->SetBoneyardPickPending(false);
    // Play the sound when the tile reaches the hand.
    _sounds->PlayDelayedSound(SoundType::DominoOnBoneyardDraw,
                              _presets->TilesMovementPresets.BoneyardAnimation.Duration);
  }
  return tile;
}

}  // namespace client
