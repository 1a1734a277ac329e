#include "tile_move_hints.h"

#include "data/domino_rules.h"
#include "tile_controller.h"

namespace client {

using ConnectionId = data::DominoTileConnectionId;

void TileMoveHints::OnCreate() { _tiles = GetNode().Find<TileController>(); }

void TileMoveHints::Show(const Tile& tile) {
  constexpr int AboveTiles = 1400;
  TableTilesZone& table = _tiles->TableZone();
  std::vector<TableTilesZone::MoveHintInfo> hints = table.GetPossibleMoveHints(tile);
  std::vector<Pose> poses = table.ZoomTilesToFitMoveHints(hints);
  for (std::size_t i = 0; i < hints.size(); ++i) {
    auto& hint = Make<TileMoveHint>(table.GetNode());
    hint.SetOrder(AboveTiles);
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
  _tiles->TableZone().ZoomTilesToFitMoveHints({});
}

/// What the tile in hand would bring there.
int TileMoveHints::GetHypotheticalScore(const data::DominoTileSchema& tile,
                                        const TableTilesZone::MoveHintInfo& hint) const {
  if (!_room->GameSettings() || _room->GameSettings()->Mode != data::DominoGameMode::AllFives) {
    return 0;
  }
  int sum = tile.Sum();
  if (hint.ParentTile) {
    std::vector<TableTilesZone::FreeEnd> ends = _tiles->TableZone().GetFreeEnds();
    ConnectionId joint = hint.Connection.parent;
    sum = TableTilesZone::CountFreeEndsSum(ends) +
          tile.GetValueOrSumByConnectionIndex(GetOpposite(hint.Connection.child));
    auto covered = std::ranges::find(ends, hint.ParentTile, &TableTilesZone::FreeEnd::tile);
    bool isEnd = joint == ConnectionId::FirstEnd || joint == ConnectionId::SecondEnd;
    if (covered != ends.end() && (isEnd || covered->connection != ConnectionId::None)) {
      sum -= hint.ParentTile->Values().GetValueOrSumByConnectionIndex(joint);
    }
  }
  return data::CountFives(sum);
}

void TileMoveHints::Select(TileMoveHint* hint) {
  if (TileMoveHint* before = std::exchange(_selected, hint); before != hint) {
    if (before) {
      before->SetHighlighted(false);
    }
    if (hint) {
      hint->SetHighlighted(true);
    }
  }
}

TileMoveHint* TileMoveHints::FindNearest(const Pose& tile) const {
  auto distance = [&](const TileMoveHint* hint) {
    Point way = _tiles->Show(hint->ToSpace().position) - _tiles->Show(tile.position);
    return std::hypot(way.x, way.y);
  };
  return _hints.empty() ? nullptr : *std::ranges::min_element(_hints, {}, distance);
}

TileMoveHint* TileMoveHints::FindNear(Point finger) const {
  constexpr float Reach = 60;
  TileMoveHint* nearest = nullptr;
  float shortest = Reach;
  for (TileMoveHint* hint : _hints) {
    Pose place = hint->ToSpace();
    Point half = hint->GetNode().Size() * 0.5f;
    Point from = _tiles->Touch(finger, place);
    float way = place.scale * std::hypot(std::max(std::abs(from.x) - half.x, 0.0f),  // to its edge
                                         std::max(std::abs(from.y) - half.y, 0.0f));
    if (way < shortest) {
      shortest = way;
      nearest = hint;
    }
  }
  return nearest;
}

}  // namespace client
