#include "self_player_tiles_zone.h"

#include "domino_presets_service.h"
#include "services/saves/player_storage_service.h"

namespace client {

void SelfPlayerTilesZone::UpdatePosition() {
  bool hasTopMoved = _topAnchor.HasMovedSinceLastCall(GetStage());
  bool hasLeftMoved = _leftAnchor.HasMovedSinceLastCall(GetStage());
  if (hasTopMoved || hasLeftMoved) {
    SetPose(GetSpace().PoseAtStagePoint(_topAnchor.Position(), _height));
    float distanceToLeftEdge = -GetSpace().PointOnPlane(_leftAnchor.Position(), GetPose()).x;
    _visibleWidth = 2 * distanceToLeftEdge;
    Arrange();
    EndScrolling();
  }
}

// Tiles.

void SelfPlayerTilesZone::AddTile(Tile& tile) {
  InsertTile(tile);
  OnTilesUpdated();
}

void SelfPlayerTilesZone::AddTileFromBoneyard(Tile& tile) {
  AddTile(tile);
  ScrollTo(tile);
  tile.Fly(_presets->TilesMovementPresets.BoneyardAnimation.ToFlight());
}

/// Returns the index at which to insert a tile, so that the hand stays sorted with the highest tile first.
std::size_t SelfPlayerTilesZone::GetInsertionIndex(const Tile& tile) const {
  auto value = [](const Tile* other) { return std::pair(other->Values().MaxEnd(), other->Values().Sum()); };
  auto firstLowerTile = std::ranges::upper_bound(_tiles, value(&tile), std::greater(), value);
  return static_cast<std::size_t>(firstLowerTile - _tiles.begin());
}

Tile* SelfPlayerTilesZone::TryGetTile(const data::DominoTileSchema& values) const {
  auto found = std::ranges::find(_tiles, values, &Tile::Values);
  return found == _tiles.end() ? nullptr : *found;
}

void SelfPlayerTilesZone::OnTilesUpdated() {
  EndScrolling();  // the row may have become too short to be scrolled this far
  TilesUpdated.Raise();
}

void SelfPlayerTilesZone::TryResetTilePosition(Tile& tile) {
  if (int index = IndexOf(tile); index >= 0) {
    tile.Reparent(GetNode(), GetTilePose(index));
  }
}

// Layout and scrolling.

float SelfPlayerTilesZone::RowWidth() const { return _tileStep * static_cast<float>(std::max(GetTileCount(), 1)); }

float SelfPlayerTilesZone::MaxScrollOffset() const { return std::max(RowWidth() * _scale - _visibleWidth, 0.0f) / 2; }

float SelfPlayerTilesZone::TileXInRow(int index) const {
  return TileWidth() * (static_cast<float>(index) - static_cast<float>(GetTileCount() - 1) / 2);
}

/// Tiles that extend beyond the edge of the screen shrink and move closer together.
Pose SelfPlayerTilesZone::GetTilePose(int index) const {
  constexpr float TileHeight = 264;
  const Tile& tile = GetTile(index);
  float x = TileXInRow(index) + _scrollOffset;
  float overhang = GetOverhang(x);
  float shiftToCentre = TileWidth() * (*_scrollEdgeEffectXOffsetCurve)(overhang);
  Pose pose;
  pose.position.x = x - std::copysign(shiftToCentre, x);
  pose.position.y = TileHeight / 2 * _scale;
  pose.scale = _scale * (*_scrollEdgeEffectScaleCurve)(overhang);
  bool isSmallerValueOnTop = tile.Values().FirstEnd < tile.Values().SecondEnd;
  if (isSmallerValueOnTop) {
    pose.rotation = Rotation::Around({0, 0, 1}, 180);
  }
  if (&tile == _selectedTile.Get()) {
    pose.position.y -= _selectedTileYOffset * _scale;
  }
  return pose;
}

/// Shrinks the row to fit the screen, but not below `_minScale`. If it is still too wide, the player can scroll it. In
/// reveal mode, shrinks the row until all tiles are visible.
void SelfPlayerTilesZone::Arrange() {
  constexpr float RevealedScale = 0.85f;
  constexpr float LayersPerTileWidth = 10;
  float fittingScale = std::min(_visibleWidth / RowWidth(), 1.0f);
  _scale = RevealMode() ? fittingScale * RevealedScale : std::max(fittingScale, *_minScale);
  HandTilesZone::Arrange();
  for (int i = 0; i < GetTileCount(); ++i) {
    float overhang = std::max(GetOverhang(TileXInRow(i) + _scrollOffset), 0.0f);
    int depth = static_cast<int>(LayersPerTileWidth * overhang);
    GetTile(i).SetOrder(-depth);  // outer tiles lie below inner ones
  }
  UpdateFirstMoveHint();
}

void SelfPlayerTilesZone::ScrollTo(float offset, float followSpeed) {
  for (Tile* tile : _tiles) {
    if (!IsDragged(*tile)) {
      tile->SetFollowSpeed(followSpeed);
    }
  }
  float maxOffset = MaxScrollOffset();
  float overscroll = std::abs(offset) - maxOffset;
  if (overscroll > 0) {
    float dampedOverscroll = overscroll / (1 + overscroll / TileWidth());  // always less than one tile
    offset = std::copysign(maxOffset + dampedOverscroll, offset);
  }
  if (_scrollOffset != offset) {
    _scrollOffset = offset;
    Arrange();
  }
}

void SelfPlayerTilesZone::EndScrolling() { ScrollTo(std::clamp(_scrollOffset, -MaxScrollOffset(), MaxScrollOffset())); }

std::optional<float> SelfPlayerTilesZone::ScrollOffsetToReveal(const Tile& tile) const {
  constexpr float Tolerance = 1;
  float maxVisibleX = (_visibleWidth - TileWidth()) / 2;
  float x = TileXInRow(IndexOf(tile));
  float nearestOffset = std::clamp(_scrollOffset, -maxVisibleX - x, maxVisibleX - x);
  bool hasToScroll = std::abs(nearestOffset - _scrollOffset) > Tolerance;
  return hasToScroll ? std::optional(nearestOffset) : std::nullopt;
}

void SelfPlayerTilesZone::ScrollTo(const Tile& tile) {
  if (std::optional<float> offset = ScrollOffsetToReveal(tile)) {
    ScrollTo(*offset);
  }
}

void SelfPlayerTilesZone::TryScrollToAnyUsableTile(const std::vector<Tile*>& usableTiles) {
  if (usableTiles.empty() || Animating()) {
    return;
  }
  auto isVisible = [this](const Tile* tile) { return IsFullyVisible(*tile); };
  if (std::ranges::none_of(usableTiles, isVisible)) {
    ScrollTo(*usableTiles.front());
  }
}

// Selection mode and hints.

void SelfPlayerTilesZone::EnterSelectionMode(Tile& selectedTile) {
  _selectedTile = &selectedTile;
  for (Tile* tile : _tiles) {
    tile->SetSelectionModeDimVisible(tile != &selectedTile);
  }
  Arrange();
}

void SelfPlayerTilesZone::ExitSelectionMode() {
  _selectedTile = {};
  for (Tile* tile : _tiles) {
    tile->SetSelectionModeDimVisible(false);
  }
  Arrange();
}

void SelfPlayerTilesZone::UpdateFirstUsableTile(const Tile* tile) {
  _hintedTile = tile;
  UpdateFirstMoveHint();
}

void SelfPlayerTilesZone::OnUpdate() {
  bool isAnimating = Animating();
  if (isAnimating != _wasAnimating) {
    _wasAnimating = isAnimating;
    UpdateFirstMoveHint();
  }
}

/// Shows a frame around the hand and a pointer to the hinted tile if the player has never made a move.
void SelfPlayerTilesZone::UpdateFirstMoveHint() {
  const Tile* tile = _hintedTile.Get();
  bool isInHand = tile && tile->CurrentZone() == this;
  bool hasEverMoved = _playerStorage->PlayerSave().MadeFirstTurn;
  if (!isInHand || hasEverMoved || Animating()) {
    _moveHintAnimator->Set("Show", false);
    return;
  }
  ScrollTo(*tile);  // if this moves the row, Arrange calls this function again, but then the tile is visible
  ShowFirstMoveHint(*tile);
}

void SelfPlayerTilesZone::ShowFirstMoveHint(const Tile& usableTile) {
  _moveHintAnimator->Set("Show", true);
  Vector tilePosition = GetTilePose(IndexOf(usableTile)).position;
  _moveHint->SetPose({{0, tilePosition.y, 0}, {}, _scale});
  _moveHint->GetNode().SetSize(Width, std::min(RowWidth(), _visibleWidth / _scale) + _moveHintMargin);
  _pointerIcon->Set(Property::X, tilePosition.x / _scale);
}

}  // namespace client
