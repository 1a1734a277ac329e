#include "tile_layout.h"

namespace client {

using ConnectionId = data::DominoTileConnectionId;

namespace {

/// True if two tiles would lie too close to each other.
bool IsInBufferZone(const TileLayoutRules& rules, const GridRect& tile, const GridRect& other) {
  int margin = rules.TileBoundsMargin;
  int axisMargin = margin + rules.TileAxisAlignedBufferZoneAdditionalSize;
  return tile.Expand(margin, margin).Overlaps(other) || tile.Expand(axisMargin, 0).Overlaps(other) ||
         tile.Expand(0, axisMargin).Overlaps(other);
}

bool IsClearOfReservedPlaces(const TileLayoutRules& rules, const GridRect& bounds, const TableTileInfo& tile) {
  return std::ranges::none_of(tile.GetOpenPlaces(), [&](OpenPlace place) {
    const std::optional<TableTilePosition>& reserved = tile.GetReservedPosition(place);
    return reserved && IsInBufferZone(rules, bounds, reserved->Bounds());
  });
}

}  // namespace

TableTilePosition TileLayout::GetRootTilePosition(const data::DominoTileSchema& values, GridPoint gridSize) {
  return {.Orientation = values.IsDouble() ? TableTileOrientation::NorthToSouth : TableTileOrientation::WestToEast,
          .Coordinates = {gridSize.x / 2, gridSize.y / 2},
          .Assigned = true};
}

bool TileLayout::TryFitTiles(GridPoint gridSize, int maxAttempts) {
  _gridSize = gridSize;
  _attemptsLeft = maxAttempts;
  for (int i = 0; i < _line.Count(); ++i) {
    _line[i].Position = {};
  }
  TableTileInfo& root = _line[0];
  root.Position = GetRootTilePosition(root.Values, _gridSize);
  return TryReservePlaces(0, root.Position.Bounds()) && TryFitTile(1, root.Position.Bounds());
}

bool TileLayout::TryFitLastTile(GridPoint gridSize, const GridRect& allTilesBounds) {
  _gridSize = gridSize;
  _attemptsLeft = 3;  // a tile has no more possible positions
  return TryFitTile(_line.Count() - 1, allTilesBounds);
}

/// Places this tile and, recursively, all tiles after it.
bool TileLayout::TryFitTile(int tileIndex, const GridRect& allTilesBounds) {
  if (tileIndex == _line.Count()) {
    return true;
  }
  TableTileInfo& tile = _line[tileIndex];
  int parentIndex = tile.ParentIndex;
  TileConnection connection = _line.GetConnectionToParent(tileIndex);
  for (const TableTilePosition& position :
       _line.GetPossiblePositionsForConnection(tileIndex, parentIndex, connection, _rules.PreferHorizontalFlow)) {
    if (--_attemptsLeft < 0) {
      break;
    }
    GridRect bounds = allTilesBounds.Unite(position.Bounds());
    if (!Fits(bounds) || !IsClear(position, parentIndex, /*placedTileCount=*/tileIndex)) {
      continue;
    }
    tile.Position = position;
    tile.Position.Assigned = true;
    if (IsDirectionAllowed(tileIndex) && TryReservePlaces(tileIndex, bounds) && TryFitTile(tileIndex + 1, bounds)) {
      return true;
    }
  }
  tile.Position = {};
  return false;
}

/// Reserves places for the tiles that may be joined to this one later. Returns false if there is no room for them.
bool TileLayout::TryReservePlaces(int tileIndex, const GridRect& allTilesBounds) {
  TableTileInfo& tile = _line[tileIndex];
  tile.ReservedPositions = {};
  for (OpenPlace place : tile.GetOpenPlaces()) {
    std::optional<TableTilePosition> position = FindFreePosition(tileIndex, place, allTilesBounds);
    if (!position) {
      return false;
    }
    tile.GetReservedPosition(place) = position;
  }
  return true;
}

/// Finds a position beside the last placed tile where another tile can be joined later.
std::optional<TableTilePosition> TileLayout::FindFreePosition(int lastTileIndex, OpenPlace place,
                                                              const GridRect& allTilesBounds) const {
  constexpr int NotOnTableYet = -1;
  int placedTileCount = lastTileIndex + 1;
  ConnectionId newTileConnection = place.isDouble ? ConnectionId::Side1 : ConnectionId::FirstEnd;
  TileConnection connection{.parent = place.connection, .child = newTileConnection};
  for (const TableTilePosition& position :
       _line.GetPossiblePositionsForConnection(NotOnTableYet, lastTileIndex, connection, _rules.PreferHorizontalFlow)) {
    bool isInsideGrid = Fits(allTilesBounds.Unite(position.Bounds()));
    if (isInsideGrid && IsClear(position, /*parentIndex=*/lastTileIndex, placedTileCount)) {
      return position;
    }
  }
  return {};
}

bool TileLayout::IsDirectionAllowed(int tileIndex) const {
  const TableTileInfo& tile = _line[tileIndex];
  bool isLineStraight = tile.Position.ParentRelativeRotation == 0;
  bool hasToBeVertical = tile.Spinner && !_rules.PreferHorizontalFlow;  // so that the line crosses it horizontally
  if (hasToBeVertical) {
    return isLineStraight && IsVertical(tile.Position.Orientation);
  }
  if (isLineStraight) {
    return true;
  }
  return IsSegmentLongEnough(tileIndex) && IsFirstTurnOfBranchUnchanged(tileIndex) && !DetectUndesirableShape();
}

/// True if the straight part before this tile is long enough for the line to turn here.
bool TileLayout::IsSegmentLongEnough(int tileIndex) const {
  if (_rules.PreferHorizontalFlow) {  // rows turn only where they can't continue, and vertical parts should be short
    return true;
  }
  int parentIndex = _line[tileIndex].ParentIndex;  // never a double, because the line can't turn beside one
  bool isVertical = IsVertical(_line[parentIndex].Position.Orientation);
  int minTileCount =
      isVertical ? _rules.MinNumberOfTilesInVerticalBranchSegment : _rules.MinNumberOfTilesInHorizontalBranchSegment;
  bool hasStraightSegment = _line.TraverseBranchSegment(parentIndex, tileIndex, minTileCount);
  return hasStraightSegment;
}

/// True if the first turn of this tile's branch has the same direction as in the previous layout. Otherwise, the branch
/// would jump to the other side of the table.
bool TileLayout::IsFirstTurnOfBranchUnchanged(int tileIndex) const {
  if (!_rules.KeepFirstRotationsInRootTileBranches) {
    return true;
  }
  ConnectionId branch = _line.FindBranchContaining(tileIndex);
  if (branch == ConnectionId::None) {
    return true;
  }
  int previousFirstTurn = _firstRotations[static_cast<std::size_t>(branch)];
  if (previousFirstTurn == 0) {
    return true;
  }
  int firstTurn = _line.GetFirstRotationInBranch(branch);
  return firstTurn == 0 || firstTurn == previousFirstTurn;
}

/// True if a position is far enough from the first `placedTileCount` tiles, and from the places reserved beside them.
/// Ignores the parent, which a tile in this position would touch.
bool TileLayout::IsClear(const TableTilePosition& position, int parentIndex, int placedTileCount) const {
  const TableTileInfo& parent = _line[parentIndex];
  GridRect bounds = position.Bounds();
  for (int i = 0; i < placedTileCount; ++i) {
    if (i == parentIndex) {
      continue;
    }
    const TableTileInfo& tile = _line[i];
    bool isNeighbourOfParent = parent.FindConnectionToOtherTile(i) != ConnectionId::None;
    // Two neighbours of the same tile may be only one cell apart, as they are around a spinner.
    bool isTooClose = isNeighbourOfParent ? bounds.Expand(1, 1).Overlaps(tile.Position.Bounds())
                                          : IsInBufferZone(_rules, bounds, tile.Position.Bounds());
    if (isTooClose || !IsClearOfReservedPlaces(_rules, bounds, tile)) {
      return false;
    }
  }
  return true;
}

/// True if all four branches that start at the spinner first turn in the same direction, which looks like a swastika.
bool TileLayout::DetectUndesirableShape() const {
  if (_rules.PreferHorizontalFlow || !_line[_line.CentreTileIndex()].Spinner) {
    return false;
  }
  int firstTurn = _line.GetFirstRotationInBranch(TableLine::Connections.front());
  return firstTurn != 0 && std::ranges::all_of(TableLine::Connections, [&](ConnectionId branch) {
           return _line.GetFirstRotationInBranch(branch) == firstTurn;
         });
}

}  // namespace client
