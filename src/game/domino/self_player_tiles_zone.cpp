#include "self_player_tiles_zone.h"

#include "domino_presets_service.h"
#include "services/saves/player_storage_service.h"

namespace client {

void SelfPlayerTilesZone::KeepPlace() {
  if (bool hasTopMoved = _top.HasMoved(GetStage()); _left.HasMoved(GetStage()) || hasTopMoved) {
    SetPose(GetSpace().Raise(_top.Place(), _height));
    _visibleWidth = -2 * GetSpace().Touch(_left.Place(), GetPose()).x;
    Arrange();
    EndScrolling();
  }
}

// The tiles.

void SelfPlayerTilesZone::AddTile(Tile& tile) {
  TakeTile(tile);
  OnTilesUpdated();
}

void SelfPlayerTilesZone::AddTileFromBoneyard(Tile& tile) {
  AddTile(tile);
  if (std::optional<float> offset = GetScrollOffsetToSee(tile)) {
    ScrollTo(*offset);
  }
  tile.Fly(_presets->TilesMovementPresets.BoneyardAnimation.ToFlight());
}

/// Before the first one that is lower.
std::size_t SelfPlayerTilesZone::IndexFor(const Tile& tile) const {
  auto rank = [](const Tile* other) { return std::pair(other->Values().MaxEnd(), other->Values().Sum()); };
  return static_cast<std::size_t>(std::ranges::upper_bound(_tiles, rank(&tile), std::greater(), rank) - _tiles.begin());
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
    tile.Join(GetNode(), PlaceOf(index));
  }
}

// The row.

float SelfPlayerTilesZone::RowWidth() const { return _tileStep * static_cast<float>(std::max(GetTileCount(), 1)); }

float SelfPlayerTilesZone::MaxScrollOffset() const { return std::max(RowWidth() * _scale - _visibleWidth, 0.0f) / 2; }

float SelfPlayerTilesZone::RowXOf(int index) const {
  return TileWidth() * (static_cast<float>(index) - static_cast<float>(GetTileCount() - 1) / 2);
}

/// Beyond the edges tiles become smaller and gather.
Pose SelfPlayerTilesZone::PlaceOf(int index) const {
  constexpr float TileHeight = 264;
  const Tile& tile = *_tiles[static_cast<std::size_t>(index)];
  float x = RowXOf(index) + _scrollOffset;
  float overhang = GetOverhang(x);
  Pose pose;
  pose.position.x = x - std::copysign(TileWidth() * (*_scrollEdgeEffectXOffsetCurve)(overhang), x);
  pose.position.y = TileHeight / 2 * _scale;
  pose.scale = _scale * (*_scrollEdgeEffectScaleCurve)(overhang);
  if (tile.Values().FirstEnd < tile.Values().SecondEnd) {  // the higher end is up
    pose.rotation = Rotation::Around({0, 0, 1}, 180);
  }
  if (&tile == _selectedTile.Get()) {
    pose.position.y -= _selectedTileYOffset * _scale;
  }
  return pose;
}

/// The row becomes smaller before it scrolls. At the end of a round all of it is to be seen.
void SelfPlayerTilesZone::Arrange() {
  constexpr float Revealed = 0.85f;
  float fitting = std::min(_visibleWidth / RowWidth(), 1.0f);
  _scale = RevealMode() ? fitting * Revealed : std::max(fitting, *_minScale);
  HandTilesZone::Arrange();
  for (int i = 0; i < GetTileCount(); ++i) {
    _tiles[static_cast<std::size_t>(i)]->SetOrder(
        -static_cast<int>(10 * std::max(GetOverhang(RowXOf(i) + _scrollOffset), 0.0f)));
  }
  ShowFirstMoveHint();
}

void SelfPlayerTilesZone::ScrollTo(float offset, float quickness) {
  for (Tile* tile : _tiles) {
    if (tile->GetNode().Parent() == &GetNode()) {  // or else a finger has it
      tile->SetQuickness(quickness);
    }
  }
  float most = MaxScrollOffset();
  if (float beyond = std::abs(offset) - most; beyond > 0) {  // it gives way less and less
    offset = std::copysign(most + beyond / (beyond / TileWidth() + 1), offset);
  }
  if (_scrollOffset != offset) {
    _scrollOffset = offset;
    Arrange();
  }
}

void SelfPlayerTilesZone::EndScrolling() { ScrollTo(std::clamp(_scrollOffset, -MaxScrollOffset(), MaxScrollOffset())); }

std::optional<float> SelfPlayerTilesZone::GetScrollOffsetToSee(const Tile& tile) const {
  float room = (_visibleWidth - TileWidth()) / 2;
  float x = RowXOf(IndexOf(tile));
  float offset = std::clamp(_scrollOffset, -room - x, room - x);
  return std::abs(offset - _scrollOffset) > 1 ? std::optional(offset) : std::nullopt;
}

void SelfPlayerTilesZone::TryScrollToAnyUsableTile(const std::vector<Tile*>& usableTiles) {
  if (!usableTiles.empty() && !Animating() &&
      std::ranges::none_of(usableTiles, [this](const Tile* tile) { return IsSeen(*tile); })) {
    ScrollTo(*GetScrollOffsetToSee(*usableTiles.front()));
  }
}

// What the player is to do.

void SelfPlayerTilesZone::EnterSelectionMode(Tile& selected) {
  _selectedTile = &selected;
  for (Tile* tile : _tiles) {
    tile->SetSelectionModeDimVisible(tile != &selected);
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
  ShowFirstMoveHint();
}

void SelfPlayerTilesZone::OnUpdate() {
  if (bool isAnimating = Animating(); std::exchange(_wasAnimating, isAnimating) != isAnimating) {
    ShowFirstMoveHint();
  }
}

/// A frame around the row, with a pointer to the tile.
void SelfPlayerTilesZone::ShowFirstMoveHint() {
  const Tile* tile = _firstUsableTile.Get();
  bool isShown = tile && tile->CurrentZone() == this && !_playerStorage->Saved().MadeFirstTurn && !Animating();
  if (std::optional<float> offset = isShown ? GetScrollOffsetToSee(*tile) : std::nullopt) {
    return ScrollTo(*offset);  // which comes back here
  }
  _moveHintAnimator->Set("Show", isShown);
  if (isShown) {
    Vector place = PlaceOf(IndexOf(*tile)).position;
    _moveHint->SetPose({{0, place.y, 0}, {}, _scale});
    _moveHint->GetNode().SetSize(Width, std::min(RowWidth(), _visibleWidth / _scale) + _moveHintMargin);
    _pointer->Set(Property::X, place.x / _scale);
  }
}

}  // namespace client
