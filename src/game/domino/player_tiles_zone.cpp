#include "player_tiles_zone.h"

namespace client {

void PlayerTilesZone::SetSeat(Node& seat, std::string end) {
  _seat = InterfacePlace(seat);
  _end = InterfacePlace(std::move(end));
}

void PlayerTilesZone::KeepPlace() {
  if (bool hasSeatMoved = _seat.HasMoved(GetStage()); _end.HasMoved(GetStage()) || hasSeatMoved) {
    constexpr Point Below{0, 120};  // his name
    Point at = GetSpace().Touch(_seat.Place() + Below);
    SetPose({{at.x, at.y, 0}});
    _visibleWidth = GetSpace().GetNode().Size(Width);
    _visibleHeight = GetSpace().Touch(_end.Place()).y - at.y;
    Arrange();
  }
}

void PlayerTilesZone::AddTile(Tile& tile) {
  TakeTile(tile);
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

/// Revealed tiles become smaller where they are many, so that none goes under something else.
PlayerTilesZone::Grid PlayerTilesZone::GetGrid() const {
  if (!RevealMode()) {
    return {
        .scale = 0.155f, .columns = 7, .maxRows = 2, .step = {145, 290}, .rotation = Rotation::Around({0, 1, 0}, 180)};
  }
  constexpr float Smallest = 0.15f;
  constexpr float Edges = 60;
  constexpr float Faces = 430;  // of those who sit at the sides
  const data::DominoSettings* settings = _room->GameSettings();
  bool isAlone = settings && settings->Seats == 2;
  float aside = 2 * std::abs(GetPose().position.x);
  float room = _visibleWidth - (isAlone || aside > 1 ? aside + Edges : Faces);
  Grid grid{.scale = isAlone ? 0.4f : 0.36f, .step = {158, 330}};
  for (;; grid.scale *= 0.97f) {
    grid.columns = std::max(static_cast<int>(room / (grid.step.x * grid.scale)), 1);
    grid.maxRows = (GetTileCount() + grid.columns - 1) / grid.columns;
    if (static_cast<float>(grid.maxRows) * grid.step.y * grid.scale <= _visibleHeight || grid.scale < Smallest) {
      return grid;
    }
  }
}

Pose PlayerTilesZone::PlaceOf(int index) const {
  Grid grid = GetGrid();
  int row = std::min(index / grid.columns, grid.maxRows - 1);
  int column = std::min(index - row * grid.columns, grid.columns - 1);
  int inRow = std::min(GetTileCount() - row * grid.columns, grid.columns);
  Vector place{grid.step.x * (static_cast<float>(column) - static_cast<float>(inRow - 1) / 2),
               grid.step.y * (static_cast<float>(row) + 0.5f), 0};
  return {place * grid.scale, grid.rotation, grid.scale};
}

}  // namespace client
