#include "tile_move_hints.h"

#include "data/domino_rules.h"
#include "tile_controller.h"

namespace client {

using ConnectionId = data::DominoTileConnectionId;

void TileMoveHints::OnCreate() { _tileController = GetNode().Find<TileController>(); }

void TileMoveHints::Show(const Tile& tile) {
  constexpr int HintOrder = 1400;
  TableTilesZone& table = _tileController->TableZone();
  std::vector<TableTilesZone::MoveHintInfo> hints = table.GetPossibleMoveHints(tile);
  std::vector<Pose> poses = table.ZoomTilesToFitMoveHints(hints);
  for (std::size_t i = 0; i < hints.size(); ++i) {
    auto& hint = Make<TileMoveHint>(table.GetNode());
    hint.SetOrder(HintOrder);
    hint.SetPosition(poses[i]);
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
  _tileController->TableZone().ZoomTilesToFitMoveHints({});
}

int TileMoveHints::GetHypotheticalScore(const data::DominoTileSchema& tile,
                                        const TableTilesZone::MoveHintInfo& hint) const {
  if (!_room->GameSettings() || _room->GameSettings()->Mode != data::DominoGameMode::AllFives) {
    return 0;
  }
  int sum = tile.Sum();
  if (hint.ParentTile) {
    std::vector<TableTilesZone::FreeEnd> ends = _tileController->TableZone().GetFreeEnds();
    ConnectionId parentConnection = hint.Connection.parent;
    sum = TableTilesZone::CountFreeEndsSum(ends) +
          tile.GetValueOrSumByConnectionIndex(GetOpposite(hint.Connection.child));
    auto coveredEnd = std::ranges::find(ends, hint.ParentTile, &TableTilesZone::FreeEnd::tile);
    bool isEnd = parentConnection == ConnectionId::FirstEnd || parentConnection == ConnectionId::SecondEnd;
    if (coveredEnd != ends.end() && (isEnd || coveredEnd->connection != ConnectionId::None)) {
      sum -= hint.ParentTile->Values().GetValueOrSumByConnectionIndex(parentConnection);
    }
  }
  return data::ScoreOpenEnds(sum);
}

void TileMoveHints::Select(TileMoveHint* hint) {
  if (TileMoveHint* previousHint = std::exchange(_selected, hint); previousHint != hint) {
    if (previousHint) {
      previousHint->SetHighlighted(false);
    }
    if (hint) {
      hint->SetHighlighted(true);
    }
  }
}

TileMoveHint* TileMoveHints::FindNearest(const Pose& tilePose) const {
  auto distance = [&](const TileMoveHint* hint) {
    Point offset = _tileController->ToStage(hint->PoseInSpace().position) - _tileController->ToStage(tilePose.position);
    return std::hypot(offset.x, offset.y);
  };
  return _hints.empty() ? nullptr : *std::ranges::min_element(_hints, {}, distance);
}

TileMoveHint* TileMoveHints::FindUnderFinger(Point stagePoint) const {
  constexpr float MaxDistance = 60;
  TileMoveHint* nearest = nullptr;
  float minDistance = MaxDistance;
  for (TileMoveHint* hint : _hints) {
    Pose pose = hint->PoseInSpace();
    Point halfSize = hint->GetNode().Size() * 0.5f;
    Point localPoint = _tileController->PointOnPlane(stagePoint, pose);
    float distance = pose.scale * std::hypot(std::max(std::abs(localPoint.x) - halfSize.x, 0.0f),  // to the edge
                                             std::max(std::abs(localPoint.y) - halfSize.y, 0.0f));
    if (distance < minDistance) {
      minDistance = distance;
      nearest = hint;
    }
  }
  return nearest;
}

}  // namespace client
