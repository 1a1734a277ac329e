#include "table_line.h"

#include <stdexcept>

namespace client {

TableTileInfo::ConnectionId TableTileInfo::FindConnectionToOtherTile(int index) const {
  auto found = std::ranges::find(ConnectedTilesIndices, index);
  return found == ConnectedTilesIndices.end() ? ConnectionId::None
                                              : ConnectionId(found - ConnectedTilesIndices.begin());
}

// The tiles.

void TableLine::Add(const data::DominoTileSchema& values, int parentIndex, bool firstDoubleBecomesSpinner) {
  int index = Count();
  TableTileInfo tile{.Values = values, .ParentIndex = parentIndex};
  if (index > 0 || parentIndex >= 0) {
    bool isThere = parentIndex >= 0 && parentIndex < index;
    TileConnection connection =
        isThere ? FindCompatibleConnection(values, parentIndex, TableTileInfo::Free) : TileConnection();
    if (!connection) {
      throw std::invalid_argument("Incompatible tiles");
    }
    (*this)[parentIndex].At(connection.parent) = index;
    tile.At(connection.child) = parentIndex;
  }
  if (values.IsDouble() && _firstDoubleIndex < 0) {
    _firstDoubleIndex = index;
    tile.Spinner = firstDoubleBecomesSpinner;
  }
  if (!tile.Spinner) {
    bool isDouble = values.IsDouble();
    tile.At(isDouble ? ConnectionId::FirstEnd : ConnectionId::Side1) = TableTileInfo::Invalid;
    tile.At(isDouble ? ConnectionId::SecondEnd : ConnectionId::Side2) = TableTileInfo::Invalid;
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
    tile.At(tile.FindConnectionToOtherTile(index)) = TableTileInfo::Free;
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
  auto join = [&](ConnectionId id, int pips) {
    ConnectionId child =
        parent.At(id) == compatibleChildIndex ? values.GetCompatibleConnectionIndex(pips) : ConnectionId::None;
    return child == ConnectionId::None ? TileConnection() : TileConnection{id, child};
  };
  TileConnection found;
  if (parent.Values.IsDouble()) {
    found = join(ConnectionId::Side1, parent.Values.FirstEnd);
    found = found ? found : join(ConnectionId::Side2, parent.Values.FirstEnd);
  }
  found = found ? found : join(ConnectionId::FirstEnd, parent.Values.FirstEnd);
  return found ? found : join(ConnectionId::SecondEnd, parent.Values.SecondEnd);
}

PossiblePositions TableLine::GetPossiblePositionsForConnection(int tileIndex, int parentIndex,
                                                               TileConnection connection,
                                                               bool preferHorizontalFlow) const {
  const TableTileInfo& parent = (*this)[parentIndex];
  TableTilePosition straight{.Orientation = parent.Position.Orientation};
  int quarters = (static_cast<int>(connection.parent) - static_cast<int>(connection.child) + 6) % 4;
  for (int i = 0; i < quarters; ++i) {
    straight.Orientation = Rotate(straight.Orientation, true);
  }
  straight.Coordinates =
      parent.Position.GetConnectionCoordinates(connection.parent) - straight.GetConnectionCoordinates(connection.child);
  GridPoint direction = parent.Position.GetConnectionDirection(connection.parent);
  auto turned = [&](bool isClockwise) {
    TableTilePosition position = straight.Rotate(isClockwise, parent.Position.Coordinates + direction);
    position.ParentRelativeRotation = isClockwise ? 1 : -1;
    return position;
  };
  PossiblePositions positions;
  if (parent.Values.IsDouble()) {
    positions.Add(straight);
  } else if (!preferHorizontalFlow) {
    positions.Add(straight);
    positions.Add(turned(false));
    positions.Add(turned(true));
  } else {
    bool isHorizontal = direction.y == 0;
    TableTilePosition turn = turned(NextTurnIsClockwise(parentIndex, tileIndex));
    positions.Add(isHorizontal ? straight : turn);
    positions.Add(isHorizontal ? turn : straight);
  }
  return positions;
}

// The way of the line.

int TableLine::FindNeighbour(int tileIndex, int exceptIndex) const {
  for (int index : (*this)[tileIndex].ConnectedTilesIndices) {
    if (index >= 0 && index != exceptIndex) {
      return index;
    }
  }
  return -1;
}

/// As one comes from `previousIndex`.
int TableLine::GetTurnBetween(int tileIndex, int previousIndex) const {
  const TableTileInfo& tile = (*this)[tileIndex];
  return tile.ParentIndex == previousIndex ? tile.Position.ParentRelativeRotation
                                           : -(*this)[previousIndex].Position.ParentRelativeRotation;
}

/// The line goes to and fro: after two turns to one side come two to the other.
bool TableLine::NextTurnIsClockwise(int parentIndex, int exceptIndex) const {
  int last = 0;  // the turn that was found first, going back
  int previous = parentIndex;
  int current = FindNeighbour(parentIndex, exceptIndex);
  while (current >= 0 && (*this)[current].Position.Assigned) {
    const TableTileInfo& tile = (*this)[current];
    int next = tile.At(GetOpposite(tile.FindConnectionToOtherTile(previous)));
    if (next < 0) {
      break;
    }
    int turn = (*this)[next].Position.Assigned ? -GetTurnBetween(next, current) : 0;  // one looks back
    if (turn != 0 && last != 0) {
      return turn == last ? last < 0 : last > 0;
    }
    last = turn != 0 ? turn : last;
    previous = std::exchange(current, next);
  }
  return false;
}

bool TableLine::TraverseBranchSegment(int tileIndex, int newIndex, int minNumberOfTilesInBranchSegment) const {
  int previous = newIndex;
  int current = tileIndex;
  for (int missing = minNumberOfTilesInBranchSegment;; --missing) {
    const TableTileInfo& tile = (*this)[current];
    int next = tile.ParentIndex;
    int turn = tile.Position.ParentRelativeRotation;
    if ((*this)[previous].ParentIndex != current) {  // beyond the first tile
      auto child = std::ranges::find(_tiles, current, &TableTileInfo::ParentIndex);
      next = child == _tiles.end() ? -1 : static_cast<int>(child - _tiles.begin());
      turn = next < 0 ? 0 : child->Position.ParentRelativeRotation;
    } else if (next < 0) {
      next = tile.At(GetOpposite(tile.FindConnectionToOtherTile(previous)));
    }
    if (tile.Spinner || next < 0 || turn != 0) {
      return false;
    }
    if (missing < 2) {
      return true;
    }
    previous = std::exchange(current, next);
  }
}

int TableLine::GetFirstRotationInBranch(ConnectionId branch) const {
  int previous = _centreTileIndex;
  int current = (*this)[previous].At(branch);
  while (current >= 0) {
    if (int turn = GetTurnBetween(current, previous); turn != 0) {
      return turn;
    }
    previous = std::exchange(current, FindNeighbour(current, previous));
  }
  return 0;
}

TableLine::ConnectionId TableLine::GetCentreTileConnectionLeadingToOtherTile(int tileIndex) const {
  for (ConnectionId branch : Connections) {
    int previous = _centreTileIndex;
    int current = (*this)[previous].At(branch);
    while (current >= 0) {
      if (current == tileIndex) {
        return branch;
      }
      const TableTileInfo& tile = (*this)[current];
      previous = std::exchange(current, tile.At(GetOpposite(tile.FindConnectionToOtherTile(previous))));
    }
  }
  return ConnectionId::None;
}

}  // namespace client
