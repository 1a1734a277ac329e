#include "player_tiles_zone.h"

namespace client {

void PlayerTilesZone::SetSeat(Node& seat, std::string bottomNodeName) {
  _seatAnchor = NodeAnchor(seat);
  _bottomAnchor = NodeAnchor(std::move(bottomNodeName));
}

void PlayerTilesZone::UpdatePosition() {
  if (bool hasSeatMoved = _seatAnchor.HasMovedSinceLastCall(GetStage());
      _bottomAnchor.HasMovedSinceLastCall(GetStage()) || hasSeatMoved) {
    constexpr Point OffsetBelowName{0, 120};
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
  bool hasCount = GetTileCount() > 0 && !RevealMode();
  CountChanged.Raise(hasCount ? std::optional(GetTileCount()) : std::nullopt);
}

/// Shrinks revealed tiles until all of them fit into the free space.
PlayerTilesZone::Grid PlayerTilesZone::GetGrid() const {
  if (!RevealMode()) {
    return {
        .scale = 0.155f, .columns = 7, .maxRows = 2, .step = {145, 290}, .rotation = Rotation::Around({0, 1, 0}, 180)};
  }
  constexpr float MinScale = 0.15f;
  constexpr float EdgeMargin = 60;
  constexpr float SidePlayersWidth = 430;  // both sides combined
  const data::DominoSettings* settings = _room->GameSettings();
  bool isTwoPlayerGame = settings && settings->Seats == 2;
  float unusableWidth = 2 * std::abs(GetPose().position.x);
  float availableWidth =
      _visibleWidth - (isTwoPlayerGame || unusableWidth > 1 ? unusableWidth + EdgeMargin : SidePlayersWidth);
  Grid grid{.scale = isTwoPlayerGame ? 0.4f : 0.36f, .step = {158, 330}};
  for (;; grid.scale *= 0.97f) {
    grid.columns = std::max(static_cast<int>(availableWidth / (grid.step.x * grid.scale)), 1);
    grid.maxRows = (GetTileCount() + grid.columns - 1) / grid.columns;
    if (static_cast<float>(grid.maxRows) * grid.step.y * grid.scale <= _visibleHeight || grid.scale < MinScale) {
      return grid;
    }
  }
}

Pose PlayerTilesZone::GetTilePose(int index) const {
  Grid grid = GetGrid();
  int row = std::min(index / grid.columns, grid.maxRows - 1);
  int column = std::min(index - row * grid.columns, grid.columns - 1);
  int tilesInRow = std::min(GetTileCount() - row * grid.columns, grid.columns);
  Vector position{grid.step.x * (static_cast<float>(column) - static_cast<float>(tilesInRow - 1) / 2),
                  grid.step.y * (static_cast<float>(row) + 0.5f), 0};
  return {position * grid.scale, grid.rotation, grid.scale};
}

}  // namespace client
