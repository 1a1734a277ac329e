#include "tile_layout.h"

namespace client {

using ConnectionId = data::DominoTileConnectionId;

TableTilePosition TileLayout::GetRootTilePosition(const data::DominoTileSchema& values, GridPoint gridSize) {
  return {.Orientation = values.IsDouble() ? TableTileOrientation::NorthToSouth : TableTileOrientation::WestToEast,
          .Coordinates = {gridSize.x / 2, gridSize.y / 2},
          .Assigned = true};
}

bool TileLayout::TryFitTiles(GridPoint gridSize, int maxAttempts) {
  _gridSize = gridSize;
  _attemptsLeft = maxAttempts;
  for (int i = 0; i < _line.Count(); ++i) {
    _line[i].Position.ParentRelativeRotation = 0;
    _line[i].Position.Assigned = false;
  }
  TableTileInfo& root = _line[0];
  root.Position = GetRootTilePosition(root.Values, _gridSize);
  return TryReservePlaces(0, root.Position.Bounds()) && (_line.Count() == 1 || TryFitTile(1, root.Position.Bounds()));
}

bool TileLayout::TryFitLastTile(GridPoint gridSize, const GridRect& allTilesBounds) {
  _gridSize = gridSize;
  _attemptsLeft = 3;
  return TryFitTile(_line.Count() - 1, allTilesBounds);
}

/// Places this tile and, recursively, all tiles after it.
bool TileLayout::TryFitTile(int tileIndex, const GridRect& allTilesBounds) {
  TableTileInfo& tile = _line[tileIndex];
  int parentIndex = tile.ParentIndex;
  TileConnection connection{_line[parentIndex].FindConnectionToOtherTile(tileIndex),
                            tile.FindConnectionToOtherTile(parentIndex)};
  tile.Position = {};
  for (const TableTilePosition& position :
       _line.GetPossiblePositionsForConnection(tileIndex, parentIndex, connection, _rules.PreferHorizontalFlow)) {
    if (--_attemptsLeft < 0) {
      break;
    }
    GridRect bounds = allTilesBounds.Unite(position.Bounds());
    if (!Fits(bounds) || !IsClear(position, parentIndex, tileIndex)) {
      continue;
    }
    tile.Position = position;
    tile.Position.Assigned = true;
    bool isStraight = position.ParentRelativeRotation == 0;
    if (IsAllowedTurn(tileIndex) && (isStraight || !DetectUndesirableShape()) && TryReservePlaces(tileIndex, bounds) &&
        (tileIndex + 1 == _line.Count() || TryFitTile(tileIndex + 1, bounds))) {
      return true;
    }
  }
  tile.Position = {};
  return false;
}

/// Reserves places for the tiles that may be joined to this one later.
bool TileLayout::TryReservePlaces(int tileIndex, const GridRect& allTilesBounds) {
  TableTileInfo& tile = _line[tileIndex];
  tile.ReservedPositions = {};
  return tile.AllOpenPlacesSatisfy([&](ReservedPlace place) {
    TileConnection connection{place.connection, place.isDouble ? ConnectionId::Side1 : ConnectionId::FirstEnd};
    for (TableTilePosition position :
         _line.GetPossiblePositionsForConnection(-1, tileIndex, connection, _rules.PreferHorizontalFlow)) {
      if (Fits(allTilesBounds.Unite(position.Bounds())) && IsClear(position, tileIndex, tileIndex)) {
        position.Assigned = true;
        tile.GetReservedPosition(place) = position;
        return true;
      }
    }
    return false;
  });
}

bool TileLayout::IsAllowedTurn(int tileIndex) const {
  const TableTileInfo& tile = _line[tileIndex];
  int turn = tile.Position.ParentRelativeRotation;
  if (!_rules.PreferHorizontalFlow) {
    if (tile.Spinner) {
      return turn == 0 && IsVertical(tile.Position.Orientation);
    }
    int minStraightTiles = IsVertical(_line[tile.ParentIndex].Position.Orientation)
                               ? _rules.MinNumberOfTilesInVerticalBranchSegment
                               : _rules.MinNumberOfTilesInHorizontalBranchSegment;
    if (turn != 0 && !_line.TraverseBranchSegment(tile.ParentIndex, tileIndex, minStraightTiles)) {
      return false;
    }
  }
  if (turn == 0 || !_rules.KeepFirstRotationsInRootTileBranches) {
    return true;
  }
  ConnectionId branch = _line.FindBranchContaining(tileIndex);
  int requiredRotation = branch == ConnectionId::None ? 0 : _firstRotations[static_cast<std::size_t>(branch)];
  int firstRotation = requiredRotation == 0 ? 0 : _line.GetFirstRotationInBranch(branch);
  return firstRotation == 0 || firstRotation == requiredRotation;
}

/// True if a position is far enough from the first `count` tiles, and from the places reserved beside them.
bool TileLayout::IsClear(const TableTilePosition& position, int parentIndex, int count) const {
  const TableTileInfo& parent = _line[parentIndex];
  GridRect bounds = position.Bounds();
  for (int i = 0; i < count; ++i) {
    if (i == parentIndex) {
      continue;
    }
    const TableTileInfo& tile = _line[i];
    bool isConnectedToParent = parent.FindConnectionToOtherTile(i) != ConnectionId::None;
    if (isConnectedToParent ? bounds.Expand(1, 1).Overlaps(tile.Position.Bounds())
                            : IsInBufferZone(bounds, tile.Position.Bounds())) {
      return false;
    }
    auto isClear = [&](ReservedPlace place) {
      const std::optional<TableTilePosition>& reserved = tile.GetReservedPosition(place);
      return !reserved || !IsInBufferZone(bounds, reserved->Bounds());
    };
    if (!tile.AllOpenPlacesSatisfy(isClear)) {
      return false;
    }
  }
  return true;
}

bool TileLayout::IsInBufferZone(const GridRect& tile, const GridRect& other) const {
  int margin = _rules.TileBoundsMargin;
  int additionalMargin = _rules.TileAxisAlignedBufferZoneAdditionalSize;
  return tile.Expand(margin, margin).Overlaps(other) ||
         (additionalMargin > 0 && (tile.Expand(margin + additionalMargin, 0).Overlaps(other) ||
                                   tile.Expand(0, margin + additionalMargin).Overlaps(other)));
}

/// True if all four arms of a spinner turn the same way.
bool TileLayout::DetectUndesirableShape() const {
  if (_rules.PreferHorizontalFlow || !_line[_line.CentreTileIndex()].Spinner) {
    return false;
  }
  int sum = 0;
  for (ConnectionId branch : TableLine::Connections) {
    sum += _line.GetFirstRotationInBranch(branch);
  }
  return std::abs(sum) == 4;
}

}  // namespace client
