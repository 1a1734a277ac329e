#include "table_line.h"

#include <stdexcept>

namespace client {

TableTileInfo::ConnectionId TableTileInfo::FindConnectionToOtherTile(int index) const {
  auto found = std::ranges::find(ConnectedTilesIndices, index);
  return found == ConnectedTilesIndices.end() ? ConnectionId::None
                                              : ConnectionId(found - ConnectedTilesIndices.begin());
}

// Tiles.

void TableLine::Add(const data::DominoTileSchema& values, int parentIndex, bool firstDoubleBecomesSpinner) {
  int index = Count();
  TableTileInfo tile{.Values = values, .ParentIndex = parentIndex};
  if (index > 0 || parentIndex >= 0) {
    bool isParentValid = parentIndex >= 0 && parentIndex < index;
    TileConnection connection =
        isParentValid ? FindCompatibleConnection(values, parentIndex, TableTileInfo::Free) : TileConnection();
    if (!connection) {
      throw std::invalid_argument("Incompatible tiles");
    }
    (*this)[parentIndex].ConnectedTileIndex(connection.parent) = index;
    tile.ConnectedTileIndex(connection.child) = parentIndex;
  }
  if (values.IsDouble() && _firstDoubleIndex < 0) {
    _firstDoubleIndex = index;
    tile.Spinner = firstDoubleBecomesSpinner;
  }
  if (!tile.Spinner) {
    bool isDouble = values.IsDouble();
    tile.ConnectedTileIndex(isDouble ? ConnectionId::FirstEnd : ConnectionId::Side1) = TableTileInfo::Invalid;
    tile.ConnectedTileIndex(isDouble ? ConnectionId::SecondEnd : ConnectionId::Side2) = TableTileInfo::Invalid;
  }
  if (tile.Spinner || index == 0) {
    _centreTileIndex = index;
  }
  _tiles.push_back(tile);
}

void TableLine::RemoveLast() {
  int index = Count() - 1;
  if (index == _firstDoubleIndex) {
    _firstDoubleIndex = -1;
  }
  if (index == _centreTileIndex) {
    _centreTileIndex = index > 0 ? 0 : -1;
  }
  if (int parent = _tiles.back().ParentIndex; parent >= 0) {
    TableTileInfo& tile = (*this)[parent];
    tile.ConnectedTileIndex(tile.FindConnectionToOtherTile(index)) = TableTileInfo::Free;
  }
  _tiles.pop_back();
}

void TableLine::Clear() {
  _tiles.clear();
  _firstDoubleIndex = _centreTileIndex = -1;
}

int TableLine::FindTile(const data::DominoTileSchema& values) const {
  auto found = std::ranges::find(_tiles, values, &TableTileInfo::Values);
  return found == _tiles.end() ? -1 : static_cast<int>(found - _tiles.begin());
}

// Places beside a tile.

TileConnection TableLine::FindCompatibleConnection(const data::DominoTileSchema& values, int parentIndex,
                                                   int compatibleChildIndex) const {
  const TableTileInfo& parent = (*this)[parentIndex];
  auto tryConnect = [&](ConnectionId id, int pips) {
    ConnectionId child = parent.ConnectedTileIndex(id) == compatibleChildIndex
                             ? values.GetCompatibleConnectionIndex(pips)
                             : ConnectionId::None;
    return child == ConnectionId::None ? TileConnection() : TileConnection{id, child};
  };
  TileConnection found;
  if (parent.Values.IsDouble()) {
    found = tryConnect(ConnectionId::Side1, parent.Values.FirstEnd);
    found = found ? found : tryConnect(ConnectionId::Side2, parent.Values.FirstEnd);
  }
  found = found ? found : tryConnect(ConnectionId::FirstEnd, parent.Values.FirstEnd);
  return found ? found : tryConnect(ConnectionId::SecondEnd, parent.Values.SecondEnd);
}

PossiblePositions TableLine::GetPossiblePositionsForConnection(int tileIndex, int parentIndex,
                                                               TileConnection connection,
                                                               bool preferHorizontalFlow) const {
  const TableTileInfo& parent = (*this)[parentIndex];
  TableTilePosition straightPosition{.Orientation = parent.Position.Orientation};
  int quarterTurns = (static_cast<int>(connection.parent) - static_cast<int>(connection.child) + 6) % 4;
  for (int i = 0; i < quarterTurns; ++i) {
    straightPosition.Orientation = Rotate(straightPosition.Orientation, true);
  }
  straightPosition.Coordinates = parent.Position.GetConnectionCoordinates(connection.parent) -
                                 straightPosition.GetConnectionCoordinates(connection.child);
  GridPoint direction = parent.Position.GetConnectionDirection(connection.parent);
  auto turned = [&](bool isClockwise) {
    TableTilePosition position = straightPosition.Rotate(isClockwise, parent.Position.Coordinates + direction);
    position.ParentRelativeRotation = isClockwise ? 1 : -1;
    return position;
  };
  PossiblePositions positions;
  if (parent.Values.IsDouble()) {
    positions.Add(straightPosition);
  } else if (!preferHorizontalFlow) {
    positions.Add(straightPosition);
    positions.Add(turned(false));
    positions.Add(turned(true));
  } else {
    bool isHorizontal = direction.y == 0;
    TableTilePosition turnedPosition = turned(IsNextTurnClockwise(parentIndex, tileIndex));
    positions.Add(isHorizontal ? straightPosition : turnedPosition);
    positions.Add(isHorizontal ? turnedPosition : straightPosition);
  }
  return positions;
}

// Shape of the line.

int TableLine::FindNeighbour(int tileIndex, int excludedIndex) const {
  for (int index : (*this)[tileIndex].ConnectedTilesIndices) {
    if (index >= 0 && index != excludedIndex) {
      return index;
    }
  }
  return -1;
}

/// Returns the turn on the way from `previousIndex` to `tileIndex`.
int TableLine::GetTurnBetween(int tileIndex, int previousIndex) const {
  const TableTileInfo& tile = (*this)[tileIndex];
  return tile.ParentIndex == previousIndex ? tile.Position.ParentRelativeRotation
                                           : -(*this)[previousIndex].Position.ParentRelativeRotation;
}

/// The line runs back and forth: after two turns to one side, the next two go to the other.
bool TableLine::IsNextTurnClockwise(int parentIndex, int excludedIndex) const {
  int lastTurn = 0;  // the latest turn of the line
  int previous = parentIndex;
  int current = FindNeighbour(parentIndex, excludedIndex);
  while (current >= 0 && (*this)[current].Position.Assigned) {
    const TableTileInfo& tile = (*this)[current];
    int next = tile.ConnectedTileIndex(GetOpposite(tile.FindConnectionToOtherTile(previous)));
    if (next < 0) {
      break;
    }
    int turn = (*this)[next].Position.Assigned ? -GetTurnBetween(next, current) : 0;  // negated when going backwards
    if (turn != 0 && lastTurn != 0) {
      return turn == lastTurn ? lastTurn < 0 : lastTurn > 0;
    }
    lastTurn = turn != 0 ? turn : lastTurn;
    previous = std::exchange(current, next);
  }
  return false;
}

bool TableLine::TraverseBranchSegment(int tileIndex, int newIndex, int minNumberOfTilesInBranchSegment) const {
  int previous = newIndex;
  int current = tileIndex;
  for (int remaining = minNumberOfTilesInBranchSegment;; --remaining) {
    const TableTileInfo& tile = (*this)[current];
    int next = tile.ParentIndex;
    int turn = tile.Position.ParentRelativeRotation;
    if ((*this)[previous].ParentIndex != current) {  // past the first tile, continue with the children
      auto child = std::ranges::find(_tiles, current, &TableTileInfo::ParentIndex);
      next = child == _tiles.end() ? -1 : static_cast<int>(child - _tiles.begin());
      turn = next < 0 ? 0 : child->Position.ParentRelativeRotation;
    } else if (next < 0) {
      next = tile.ConnectedTileIndex(GetOpposite(tile.FindConnectionToOtherTile(previous)));
    }
    if (tile.Spinner || next < 0 || turn != 0) {
      return false;
    }
    if (remaining < 2) {
      return true;
    }
    previous = std::exchange(current, next);
  }
}

int TableLine::GetFirstRotationInBranch(ConnectionId branch) const {
  int previous = _centreTileIndex;
  int current = (*this)[previous].ConnectedTileIndex(branch);
  while (current >= 0) {
    if (int turn = GetTurnBetween(current, previous); turn != 0) {
      return turn;
    }
    previous = std::exchange(current, FindNeighbour(current, previous));
  }
  return 0;
}

TableLine::ConnectionId TableLine::FindBranchContaining(int tileIndex) const {
  for (ConnectionId branch : Connections) {
    int previous = _centreTileIndex;
    int current = (*this)[previous].ConnectedTileIndex(branch);
    while (current >= 0) {
      if (current == tileIndex) {
        return branch;
      }
      const TableTileInfo& tile = (*this)[current];
      previous = std::exchange(current, tile.ConnectedTileIndex(GetOpposite(tile.FindConnectionToOtherTile(previous))));
    }
  }
  return ConnectionId::None;
}

}  // namespace client
