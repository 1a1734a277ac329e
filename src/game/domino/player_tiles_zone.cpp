/*
 * Places an opponent's tiles in centred rows below the seat. UpdatePosition follows the two
 * anchors, measures the free space and arranges the tiles again when either anchor has moved.
 * GetTilePose derives each pose from a grid, which is fixed in normal play and fitted to the
 * measured space in reveal mode.
 */
#include "player_tiles_zone.h"

namespace client {

void PlayerTilesZone::SetSeat(Node& seat, std::string bottomNodeName) {
  _seatAnchor = NodeAnchor(seat);
  _bottomAnchor = NodeAnchor(std::move(bottomNodeName));
}

void PlayerTilesZone::UpdatePosition() {
  constexpr Point OffsetBelowName{0, 120};
  // Both anchors are asked before the ||, which would otherwise skip the second one whenever the
  // first has moved.
  bool hasSeatMoved = _seatAnchor.HasMovedSinceLastCall(GetStage());
  bool hasBottomMoved = _bottomAnchor.HasMovedSinceLastCall(GetStage());
  if (hasSeatMoved || hasBottomMoved) {
    Point position = GetSpace().PointOnPlane(_seatAnchor.Position() + OffsetBelowName);
    SetPose({{position.x, position.y, 0}});
    _visibleWidth = GetSpace().GetNode().Size(Width);
    _visibleHeight = GetSpace().PointOnPlane(_bottomAnchor.Position()).y - position.y;
    Arrange();
  }
}

void PlayerTilesZone::AddTile(Tile& tile) {
  InsertTile(tile);
  OnTilesUpdated();
}

void PlayerTilesZone::SetValues(const std::vector<data::DominoTileSchema>& values) {
  for (std::size_t i = 0; i < std::min(values.size(), _tiles.size()); ++i) {
    _tiles[i]->SetValues(values[i]);
  }
}

void PlayerTilesZone::OnTilesUpdated() {
  // RevealTiles calls this after switching to reveal mode, which hides the count.
  if (RevealMode() || GetTileCount() == 0) {
    CountChanged.Raise({});
  } else {
    CountChanged.Raise(GetTileCount());
  }
}

PlayerTilesZone::Grid PlayerTilesZone::GetGrid() const {
  if (RevealMode()) {
    return GetRevealedGrid();
  }
  Rotation faceDown = Rotation::Around({0, 1, 0}, 180);
  return {.scale = 0.155f, .columns = 7, .rows = 2, .step = {145, 290}, .rotation = faceDown};
}

/// Shrinks the tiles until all of them fit into the free space.
PlayerTilesZone::Grid PlayerTilesZone::GetRevealedGrid() const {
  constexpr float MinScale = 0.15f;
  constexpr float ShrinkFactor = 0.97f;
  float availableWidth = GetAvailableWidth();
  Grid grid{.scale = IsOnlyOpponent() ? 0.4f : 0.36f, .step = {158, 330}};
  while (true) {
    // At least one column, since the next line divides by it. With a width of 300 and a scale of
    // 0.36, 300 / 56.88 gives 5 columns, so 7 tiles take 2 rows.
    grid.columns = std::max(static_cast<int>(availableWidth / (grid.step.x * grid.scale)), 1);
    grid.rows = (GetTileCount() + grid.columns - 1) / grid.columns;
    float height = static_cast<float>(grid.rows) * grid.step.y * grid.scale;
    // Below the minimum scale, the grid is accepted even if it is too high, which also ends the
    // loop.
    if (height <= _visibleHeight || grid.scale < MinScale) {
      return grid;
    }
    grid.scale *= ShrinkFactor;
  }
}

/// Returns the width that revealed tiles can take without leaving the screen or covering the players at the sides.
float PlayerTilesZone::GetAvailableWidth() const {
  constexpr float EdgeMargin = 60;
  constexpr float SidePlayersWidth = 430;  // both sides combined
  float distanceToCentre = std::abs(GetPose().position.x);
  bool isAtSide = distanceToCentre > 0.5f;
  if (isAtSide || IsOnlyOpponent()) {
    // The row is centred on the seat, so the nearer edge limits both halves. With a visible width
    // of 1000 and a seat 300 from the centre, 340 remain: 170 to each side, 30 short of the edge.
    return _visibleWidth - (2 * distanceToCentre + EdgeMargin);
  }
  return _visibleWidth - SidePlayersWidth;
}

bool PlayerTilesZone::IsOnlyOpponent() const {
  const data::DominoSettings* settings = _room->GameSettings();
  return settings && settings->Seats == 2;
}

Pose PlayerTilesZone::GetTilePose(int index) const {
  Grid grid = GetGrid();
  // In a grid of 7 by 2, indices 14 and above all get place 13.
  int place = std::min(index, grid.rows * grid.columns - 1);  // the remaining tiles are stacked in the last place
  int row = place / grid.columns;
  int column = place % grid.columns;
  // The last row may be shorter, and is centred by itself: of 10 tiles in 7 columns, it holds 3,
  // at -1, 0 and 1 steps from the centre.
  int tilesInRow = std::min(GetTileCount() - row * grid.columns, grid.columns);
  float columnsFromCentre = static_cast<float>(column) - static_cast<float>(tilesInRow - 1) / 2;
  float rowsFromTop = static_cast<float>(row) + 0.5f;
  Vector position{grid.step.x * columnsFromCentre, grid.step.y * rowsFromTop, 0};
  return {position * grid.scale, grid.rotation, grid.scale};
}

}  // namespace client
