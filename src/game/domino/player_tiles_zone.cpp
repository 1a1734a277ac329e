#include "player_tiles_zone.h"

namespace client {

void PlayerTilesZone::KeepPlace() {
  if (_seat.HasMoved(GetStage())) {
    constexpr Point below{0, 120};  // his name
    Point at = GetSpace().Touch(_seat.Place() + below);
    SetPose({{at.x, at.y, 0}});
    _visibleWidth = GetSpace().GetNode().Size(Width);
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

PlayerTilesZone::Grid PlayerTilesZone::GetGrid() const {
  constexpr int any = 100;
  constexpr float step = 158;
  constexpr float aside = 60;  // to what lies in the middle
  if (!RevealMode()) {
    return {
        .scale = 0.155f, .columns = 7, .maxRows = 2, .step = {145, 290}, .rotation = Rotation::Around({0, 1, 0}, 180)};
  }
  const data::DominoSettings* settings = _room->GameSettings();
  const float scale = settings && settings->Seats == 2 ? 0.4f : 0.36f;  // who is alone has more room
  const float room = _visibleWidth - 2 * std::abs(GetPose().position.x) - aside;
  return {.scale = scale,
          .columns = std::max(static_cast<int>(room / (step * scale)), 1),
          .maxRows = any,
          .step = {step, 330},
          .rotation = {}};
}

Pose PlayerTilesZone::PlaceOf(int index) const {
  const Grid grid = GetGrid();
  const int row = std::min(index / grid.columns, grid.maxRows - 1);
  const int column = std::min(index - row * grid.columns, grid.columns - 1);
  const int inRow = std::min(GetTileCount() - row * grid.columns, grid.columns);
  Vector place{grid.step.x * (static_cast<float>(column) - static_cast<float>(inRow - 1) / 2),
               grid.step.y * (static_cast<float>(row) + 0.5f), 0};
  return {place * grid.scale, grid.rotation, grid.scale};
}

}  // namespace client
