#include "tile_move_hints.h"

#include "data/domino_rules.h"
#include "tile_controller.h"

namespace client {

using ConnectionId = data::DominoTileConnectionId;

namespace {

/// Returns how many of the pips that count now would no longer count if a tile were joined to `parent`.
int CountCoveredPips(const std::vector<TableTilesZone::FreeEnd>& currentEnds, const Tile& parent,
                     ConnectionId connection) {
  auto end = std::ranges::find(currentEnds, &parent, &TableTilesZone::FreeEnd::tile);
  if (end == currentEnds.end()) {  // a spinner that already has two neighbours
    return 0;
  }
  bool isOnlyTile = end->connection == ConnectionId::None;
  if (isOnlyTile && parent.Values().IsDouble()) {  // it counts until both of its sides are covered
    return 0;
  }
  return parent.Values().GetValueOrSumByConnectionIndex(connection);
}

}  // namespace

void TileMoveHints::OnCreate() { _tileController = GetNode().Find<TileController>(); }

void TileMoveHints::Show(const Tile& tile) {
  constexpr int HintOrder = 1400;  // above the line of tiles, but below flying tiles and effects
  TableTilesZone& table = _tileController->TableZone();
  std::vector<TableTilesZone::MoveHintInfo> hints = table.GetPossibleMoveHints(tile);
  std::vector<Pose> hintPoses = table.ZoomTilesToFitMoveHints(hints);
  for (std::size_t i = 0; i < hints.size(); ++i) {
    auto& hint = Make<TileMoveHint>(table.GetNode());
    hint.SetOrder(HintOrder);
    hint.SetPosition(hintPoses[i]);
    hint.ParentTile = hints[i].ParentTile;
    hint.SetScore(GetHypotheticalScore(tile.Values(), hints[i]));
    _hints.push_back(&hint);
  }
}

void TileMoveHints::Clear() {
  _selected = nullptr;
  for (TileMoveHint* hint : std::exchange(_hints, {})) {
    hint->Destroy();
  }
  _tileController->TableZone().ZoomTilesToFitMoveHints({});  // zooms back in on the line
}

int TileMoveHints::GetHypotheticalScore(const data::DominoTileSchema& tile,
                                        const TableTilesZone::MoveHintInfo& hint) const {
  if (!_room->GameSettings() || _room->GameSettings()->Mode != data::DominoGameMode::AllFives) {
    return 0;
  }
  if (!hint.ParentTile) {
    return data::ScoreOpenEnds(tile.Sum());
  }
  std::vector<TableTilesZone::FreeEnd> currentEnds = _tileController->TableZone().GetFreeEnds();
  int newEndPips = tile.GetValueOrSumByConnectionIndex(GetOpposite(hint.Connection.child));
  int coveredPips = CountCoveredPips(currentEnds, *hint.ParentTile, hint.Connection.parent);
  return data::ScoreOpenEnds(TableTilesZone::CountFreeEndsSum(currentEnds) + newEndPips - coveredPips);
}

void TileMoveHints::Select(TileMoveHint* hint) {
  if (hint == _selected) {
    return;
  }
  if (_selected) {
    _selected->SetHighlighted(false);
  }
  if (hint) {
    hint->SetHighlighted(true);
  }
  _selected = hint;
}

TileMoveHint* TileMoveHints::FindNearest(const Pose& tilePose) const {
  if (_hints.empty()) {
    return nullptr;
  }
  Point tilePosition = _tileController->ToStage(tilePose.position);
  auto distance = [&](const TileMoveHint* hint) {
    Point offset = _tileController->ToStage(hint->WorldPose().position) - tilePosition;
    return std::hypot(offset.x, offset.y);
  };
  return *std::ranges::min_element(_hints, {}, distance);
}

TileMoveHint* TileMoveHints::FindNearFinger(Point stagePoint) const {
  constexpr float MaxDistance = 60;  // on the table
  TileMoveHint* nearest = nullptr;
  float minDistance = MaxDistance;
  for (TileMoveHint* hint : _hints) {
    float distance = DistanceToEdge(*hint, stagePoint);
    if (distance < minDistance) {
      minDistance = distance;
      nearest = hint;
    }
  }
  return nearest;
}

/// Returns the distance on the table from a finger to the edge of the hint, or 0 if the finger is on the hint.
float TileMoveHints::DistanceToEdge(const TileMoveHint& hint, Point stagePoint) const {
  Pose pose = hint.WorldPose();
  Point halfSize = hint.GetNode().Size() * 0.5f;
  Point point = _tileController->PointOnPlane(stagePoint, pose);
  float distanceX = std::max(std::abs(point.x) - halfSize.x, 0.0f);
  float distanceY = std::max(std::abs(point.y) - halfSize.y, 0.0f);
  return pose.scale * std::hypot(distanceX, distanceY);
}

}  // namespace client
