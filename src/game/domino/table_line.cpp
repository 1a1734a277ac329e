#include "table_line.h"

#include <stdexcept>

namespace client {

namespace {

/// Blocks the places where the line would branch: the ends of a double, because it lies crosswise, and the sides of any
/// other tile.
void PreventBranching(TableTileInfo& tile) {
  using enum data::DominoTileConnectionId;
  if (tile.Values.IsDouble()) {
    tile.ConnectedTileIndex(FirstEnd) = TableTileInfo::Invalid;
    tile.ConnectedTileIndex(SecondEnd) = TableTileInfo::Invalid;
  } else {
    tile.ConnectedTileIndex(Side1) = TableTileInfo::Invalid;
    tile.ConnectedTileIndex(Side2) = TableTileInfo::Invalid;
  }
}

/// Returns the position of a new tile that continues the line straight ahead in this direction.
TableTilePosition GetStraightPosition(const TableTilePosition& parent, TileConnection connection, GridPoint direction) {
  GridPoint directionToParent = -direction;
  TableTilePosition position{.Orientation = parent.Orientation};
  while (position.GetConnectionDirection(connection.child) != directionToParent) {
    position.Orientation = Rotate(position.Orientation, /*clockwise=*/true);
  }
  position.Coordinates =
      parent.GetConnectionCoordinates(connection.parent) - position.GetConnectionOffset(connection.child);
  return position;
}

}  // namespace

TableTileInfo::ConnectionId TableTileInfo::FindConnectionToOtherTile(int index) const {
  auto found = std::ranges::find(ConnectedTilesIndices, index);
  return found == ConnectedTilesIndices.end() ? ConnectionId::None
                                              : ConnectionId(found - ConnectedTilesIndices.begin());
}

// Tiles.

void TableLine::Add(const data::DominoTileSchema& values, int parentIndex, bool firstDoubleBecomesSpinner) {
  int index = Count();
  bool isFirstTile = index == 0 && parentIndex < 0;
  TableTileInfo tile{.Values = values, .ParentIndex = parentIndex};
  if (!isFirstTile) {
    JoinToParent(tile);
  }
  if (values.IsDouble() && _firstDoubleIndex < 0) {
    _firstDoubleIndex = index;
    tile.Spinner = firstDoubleBecomesSpinner;
  }
  if (!tile.Spinner) {
    PreventBranching(tile);
  }
  _tiles.push_back(tile);
}

/// Connects a new tile to its parent. Must be called before the tile is added to `_tiles`.
void TableLine::JoinToParent(TableTileInfo& newTile) {
  int parentIndex = newTile.ParentIndex;
  bool isParentValid = parentIndex >= 0 && parentIndex < Count();
  TileConnection connection;
  if (isParentValid) {
    connection = FindCompatibleConnection(newTile.Values, parentIndex);
  }
  if (!connection) {
    throw std::invalid_argument("Incompatible tiles");
  }
  int newTileIndex = Count();
  (*this)[parentIndex].ConnectedTileIndex(connection.parent) = newTileIndex;
  newTile.ConnectedTileIndex(connection.child) = parentIndex;
}

void TableLine::RemoveLast() {
  int index = Count() - 1;
  if (index == _firstDoubleIndex) {
    _firstDoubleIndex = -1;
  }
  if (int parentIndex = _tiles.back().ParentIndex; parentIndex >= 0) {
    TableTileInfo& parent = (*this)[parentIndex];
    parent.ConnectedTileIndex(parent.FindConnectionToOtherTile(index)) = TableTileInfo::Free;
  }
  _tiles.pop_back();
}

void TableLine::Clear() {
  _tiles.clear();
  _firstDoubleIndex = -1;
}

int TableLine::CentreTileIndex() const {
  bool hasSpinner = _firstDoubleIndex >= 0 && (*this)[_firstDoubleIndex].Spinner;
  if (hasSpinner) {
    return _firstDoubleIndex;
  }
  return _tiles.empty() ? -1 : 0;
}

int TableLine::FindTile(const data::DominoTileSchema& values) const {
  auto found = std::ranges::find(_tiles, values, &TableTileInfo::Values);
  return found == _tiles.end() ? -1 : static_cast<int>(found - _tiles.begin());
}

// Places beside a tile.

TileConnection TableLine::GetConnectionToParent(int tileIndex) const {
  const TableTileInfo& tile = (*this)[tileIndex];
  if (tile.ParentIndex < 0) {
    return {};
  }
  const TableTileInfo& parent = (*this)[tile.ParentIndex];
  return {parent.FindConnectionToOtherTile(tileIndex), tile.FindConnectionToOtherTile(tile.ParentIndex)};
}

TileConnection TableLine::FindCompatibleConnection(const data::DominoTileSchema& values, int parentIndex) const {
  const TableTileInfo& parent = (*this)[parentIndex];
  // The sides come first, because the line has to cross a spinner before it can branch there.
  for (ConnectionId id : {ConnectionId::Side1, ConnectionId::Side2, ConnectionId::FirstEnd, ConnectionId::SecondEnd}) {
    bool isOpen = parent.ConnectedTileIndex(id) == TableTileInfo::Free;
    if (!isOpen) {
      continue;
    }
    // Only doubles have open sides. Their ends have the same pips, so the first end also stands for the sides.
    int pips = id == ConnectionId::SecondEnd ? parent.Values.SecondEnd : parent.Values.FirstEnd;
    ConnectionId childConnection = values.GetCompatibleConnectionIndex(pips);
    if (childConnection != ConnectionId::None) {
      return {id, childConnection};
    }
  }
  return {};
}

PossiblePositions TableLine::GetPossiblePositionsForConnection(int tileIndex, int parentIndex,
                                                               TileConnection connection,
                                                               bool preferHorizontalFlow) const {
  const TableTileInfo& parent = (*this)[parentIndex];
  GridPoint direction = parent.Position.GetConnectionDirection(connection.parent);
  TableTilePosition straight = GetStraightPosition(parent.Position, connection, direction);
  GridPoint centreOfJoinedHalf = parent.Position.Coordinates + direction;
  auto turned = [&](bool isClockwise) {
    TableTilePosition position = straight.Rotate(isClockwise, centreOfJoinedHalf);
    position.ParentRelativeRotation = isClockwise ? 1 : -1;
    return position;
  };
  PossiblePositions positions;
  if (parent.Values.IsDouble()) {
    positions.Add(straight);  // a turned tile would cover the double or a place beside it
  } else if (!preferHorizontalFlow) {
    positions.Add(straight);
    positions.Add(turned(false));
    positions.Add(turned(true));
  } else {  // a row continues as far as possible, and a vertical part ends as soon as possible
    bool isHorizontal = direction.y == 0;
    TableTilePosition turnedPosition = turned(IsNextTurnClockwise(parentIndex, tileIndex));
    positions.Add(isHorizontal ? straight : turnedPosition);
    positions.Add(isHorizontal ? turnedPosition : straight);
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

int TableLine::GetOppositeNeighbour(int tileIndex, int neighbourIndex) const {
  const TableTileInfo& tile = (*this)[tileIndex];
  ConnectionId connection = tile.FindConnectionToOtherTile(neighbourIndex);
  return tile.ConnectedTileIndex(GetOpposite(connection));
}

/// Returns the direction in which the line turns between two neighbours, from `previousIndex` to `tileIndex`.
int TableLine::GetTurnBetween(int tileIndex, int previousIndex) const {
  const TableTileInfo& tile = (*this)[tileIndex];
  if (tile.ParentIndex == previousIndex) {
    return tile.Position.ParentRelativeRotation;
  }
  return -(*this)[previousIndex].Position.ParentRelativeRotation;  // from the child back to its parent
}

/// The line runs back and forth: after two turns to one side, the next two go to the other. The first two turns are
/// anticlockwise.
bool TableLine::IsNextTurnClockwise(int parentIndex, int nextTileIndex) const {
  auto [lastTurn, secondToLastTurn] = FindLastTurns(parentIndex, nextTileIndex);
  if (secondToLastTurn == 0) {
    return false;
  }
  int nextTurn = lastTurn == secondToLastTurn ? -lastTurn : lastTurn;
  return nextTurn > 0;
}

/// Follows the line back from its end, away from the next tile, until two turns have been found. A turn at the end
/// tile itself does not count.
TableLine::LastTurns TableLine::FindLastTurns(int endIndex, int nextTileIndex) const {
  auto isPlaced = [this](int index) { return index >= 0 && (*this)[index].Position.Assigned; };
  LastTurns turns;
  int tileAfter = endIndex;
  int tile = FindNeighbour(endIndex, /*excludedIndex=*/nextTileIndex);
  while (isPlaced(tile)) {
    int tileBefore = GetOppositeNeighbour(tile, tileAfter);
    if (!isPlaced(tileBefore)) {
      break;
    }
    int turn = GetTurnBetween(tile, tileBefore);
    if (turns.last == 0) {
      turns.last = turn;
    } else if (turn != 0) {
      turns.secondToLast = turn;
      break;
    }
    tileAfter = tile;
    tile = tileBefore;
  }
  return turns;
}

bool TableLine::TraverseBranchSegment(int tileIndex, int previousIndex, int minNumberOfTilesInBranchSegment) const {
  int previous = previousIndex;
  int current = tileIndex;
  for (int i = 0; i < minNumberOfTilesInBranchSegment; ++i) {
    Step step = FindNextStep(current, previous);
    bool isEndOfSegment = (*this)[current].Spinner || step.tileIndex < 0 || step.turn != 0;
    if (isEndOfSegment) {
      return false;
    }
    previous = current;
    current = step.tileIndex;
  }
  return true;
}

/// Follows the line from `previousIndex` to `tileIndex`, and returns the next step. The line leads from child to
/// parent as far as the first tile of the round, and then from parent to child on the opposite side.
TableLine::Step TableLine::FindNextStep(int tileIndex, int previousIndex) const {
  const TableTileInfo& tile = (*this)[tileIndex];
  bool isComingFromChild = (*this)[previousIndex].ParentIndex == tileIndex;
  bool isFirstTileOfRound = tile.ParentIndex < 0;
  if (isComingFromChild && isFirstTileOfRound) {
    return {.tileIndex = GetOppositeNeighbour(tileIndex, previousIndex), .turn = 0};
  }
  if (isComingFromChild) {
    return {.tileIndex = tile.ParentIndex, .turn = tile.Position.ParentRelativeRotation};
  }
  auto child = std::ranges::find(_tiles, tileIndex, &TableTileInfo::ParentIndex);
  if (child == _tiles.end()) {
    return {.tileIndex = -1, .turn = 0};
  }
  int childIndex = static_cast<int>(child - _tiles.begin());
  return {.tileIndex = childIndex, .turn = child->Position.ParentRelativeRotation};
}

int TableLine::GetFirstRotationInBranch(ConnectionId branch) const {
  int previous = CentreTileIndex();
  int current = (*this)[previous].ConnectedTileIndex(branch);
  while (current >= 0) {
    int turn = GetTurnBetween(current, previous);
    if (turn != 0) {
      return turn;
    }
    int next = GetOppositeNeighbour(current, previous);
    previous = current;
    current = next;
  }
  return 0;
}

TableLine::ConnectionId TableLine::FindBranchContaining(int tileIndex) const {
  for (ConnectionId branch : Connections) {
    int previous = CentreTileIndex();
    int current = (*this)[previous].ConnectedTileIndex(branch);
    while (current >= 0) {
      if (current == tileIndex) {
        return branch;
      }
      int next = GetOppositeNeighbour(current, previous);
      previous = current;
      current = next;
    }
  }
  return ConnectionId::None;
}

}  // namespace client
