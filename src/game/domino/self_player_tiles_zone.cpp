#include "self_player_tiles_zone.h"

#include "domino_presets_service.h"
#include "services/saves/player_storage_service.h"

namespace client {

void SelfPlayerTilesZone::UpdatePosition() {
  if (bool hasTopMoved = _topAnchor.HasMovedSinceLastCall(GetStage());
      _leftAnchor.HasMovedSinceLastCall(GetStage()) || hasTopMoved) {
    SetPose(GetSpace().PoseUnderFinger(_topAnchor.Position(), _height));
    _visibleWidth = -2 * GetSpace().PointOnPlane(_leftAnchor.Position(), GetPose()).x;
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
  if (std::optional<float> offset = ScrollOffsetToReveal(tile)) {
    ScrollTo(*offset);
  }
  tile.Fly(_presets->TilesMovementPresets.BoneyardAnimation.ToFlight());
}

/// Keeps the highest tiles first.
std::size_t SelfPlayerTilesZone::GetInsertionIndex(const Tile& tile) const {
  auto sortKey = [](const Tile* other) { return std::pair(other->Values().MaxEnd(), other->Values().Sum()); };
  return static_cast<std::size_t>(std::ranges::upper_bound(_tiles, sortKey(&tile), std::greater(), sortKey) -
                                  _tiles.begin());
}

Tile* SelfPlayerTilesZone::TryGetTile(const data::DominoTileSchema& values) const {
  auto found = std::ranges::find(_tiles, values, &Tile::Values);
  return found == _tiles.end() ? nullptr : *found;
}

void SelfPlayerTilesZone::OnTilesUpdated() {
  EndScrolling();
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

/// Tiles beyond the edges shrink and move closer together.
Pose SelfPlayerTilesZone::GetTilePose(int index) const {
  constexpr float TileHeight = 264;
  const Tile& tile = *_tiles[static_cast<std::size_t>(index)];
  float x = TileXInRow(index) + _scrollOffset;
  float overhang = GetOverhang(x);
  Pose pose;
  pose.position.x = x - std::copysign(TileWidth() * (*_scrollEdgeEffectXOffsetCurve)(overhang), x);
  pose.position.y = TileHeight / 2 * _scale;
  pose.scale = _scale * (*_scrollEdgeEffectScaleCurve)(overhang);
  if (tile.Values().FirstEnd < tile.Values().SecondEnd) {  // puts the higher end at the top
    pose.rotation = Rotation::Around({0, 0, 1}, 180);
  }
  if (&tile == _selectedTile.Get()) {
    pose.position.y -= _selectedTileYOffset * _scale;
  }
  return pose;
}

/// Shrinks the row to fit, but not below `_minScale`; a longer row scrolls. In reveal mode, shrinks it until all tiles
/// are visible.
void SelfPlayerTilesZone::Arrange() {
  constexpr float RevealedScale = 0.85f;
  float fittingScale = std::min(_visibleWidth / RowWidth(), 1.0f);
  _scale = RevealMode() ? fittingScale * RevealedScale : std::max(fittingScale, *_minScale);
  HandTilesZone::Arrange();
  for (int i = 0; i < GetTileCount(); ++i) {
    _tiles[static_cast<std::size_t>(i)]->SetOrder(
        -static_cast<int>(10 * std::max(GetOverhang(TileXInRow(i) + _scrollOffset), 0.0f)));
  }
  UpdateFirstMoveHint();
}

void SelfPlayerTilesZone::ScrollTo(float offset, float followSpeed) {
  for (Tile* tile : _tiles) {
    if (tile->GetNode().Parent() == &GetNode()) {  // otherwise it is being dragged
      tile->SetFollowSpeed(followSpeed);
    }
  }
  float maxOffset = MaxScrollOffset();
  if (float overscroll = std::abs(offset) - maxOffset; overscroll > 0) {  // resistance grows with the distance
    offset = std::copysign(maxOffset + overscroll / (overscroll / TileWidth() + 1), offset);
  }
  if (_scrollOffset != offset) {
    _scrollOffset = offset;
    Arrange();
  }
}

void SelfPlayerTilesZone::EndScrolling() { ScrollTo(std::clamp(_scrollOffset, -MaxScrollOffset(), MaxScrollOffset())); }

std::optional<float> SelfPlayerTilesZone::ScrollOffsetToReveal(const Tile& tile) const {
  float maxVisibleX = (_visibleWidth - TileWidth()) / 2;
  float x = TileXInRow(IndexOf(tile));
  float offset = std::clamp(_scrollOffset, -maxVisibleX - x, maxVisibleX - x);
  return std::abs(offset - _scrollOffset) > 1 ? std::optional(offset) : std::nullopt;
}

void SelfPlayerTilesZone::TryScrollToAnyUsableTile(const std::vector<Tile*>& usableTiles) {
  if (!usableTiles.empty() && !Animating() &&
      std::ranges::none_of(usableTiles, [this](const Tile* tile) { return IsFullyVisible(*tile); })) {
    ScrollTo(*ScrollOffsetToReveal(*usableTiles.front()));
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
  _firstUsableTile = tile;
  UpdateFirstMoveHint();
}

void SelfPlayerTilesZone::OnUpdate() {
  if (bool isAnimating = Animating(); std::exchange(_wasAnimating, isAnimating) != isAnimating) {
    UpdateFirstMoveHint();
  }
}

/// For players who have never made a move, shows a frame around the row and a pointer to the first usable tile.
void SelfPlayerTilesZone::UpdateFirstMoveHint() {
  const Tile* tile = _firstUsableTile.Get();
  bool shouldShow = tile && tile->CurrentZone() == this && !_playerStorage->PlayerSave().MadeFirstTurn && !Animating();
  if (std::optional<float> offset = shouldShow ? ScrollOffsetToReveal(*tile) : std::nullopt) {
    return ScrollTo(*offset);  // calls this function again
  }
  _moveHintAnimator->Set("Show", shouldShow);
  if (shouldShow) {
    Vector tilePosition = GetTilePose(IndexOf(*tile)).position;
    _moveHint->SetPose({{0, tilePosition.y, 0}, {}, _scale});
    _moveHint->GetNode().SetSize(Width, std::min(RowWidth(), _visibleWidth / _scale) + _moveHintMargin);
    _pointerIcon->Set(Property::X, tilePosition.x / _scale);
  }
}

}  // namespace client
