#pragma once

#include <array>
#include <optional>
#include <vector>

#include "table_tile_position.h"

namespace client {

/// A place kept free for a tile that may be played later.
struct ReservedPlace {
  data::DominoTileConnectionId connection;
  bool isDouble;  // doubles lie crosswise
};

/// A tile on the table, with its neighbours and its position.
struct TableTileInfo {
  using ConnectionId = data::DominoTileConnectionId;

  static constexpr int Free = -1;
  static constexpr int Invalid = -2;  // nothing can be joined there

  data::DominoTileSchema Values;
  int ParentIndex = -1;
  bool Spinner = false;  // whether tiles can be joined to all four sides; only one double can be a spinner
  std::array<int, 4> ConnectedTilesIndices{Free, Free, Free, Free};  // by ConnectionId
  TableTilePosition Position{};
  std::array<std::optional<TableTilePosition>, 8> ReservedPositions{};  // by ConnectionId, for normal tiles and doubles

  int& ConnectedTileIndex(ConnectionId id) { return ConnectedTilesIndices[static_cast<std::size_t>(id)]; }
  int ConnectedTileIndex(ConnectionId id) const { return ConnectedTilesIndices[static_cast<std::size_t>(id)]; }

  /// Returns None if the tiles are not joined.
  ConnectionId FindConnectionToOtherTile(int index) const;

  std::optional<TableTilePosition>& GetReservedPosition(ReservedPlace place) {
    return ReservedPositions[IndexOf(place)];
  }
  const std::optional<TableTilePosition>& GetReservedPosition(ReservedPlace place) const {
    return ReservedPositions[IndexOf(place)];
  }

  /// Calls `visit` for each place where a tile can still be joined, until it returns false. Returns true if it never
  /// returned false.
  template <class Visit>
  bool AllOpenPlacesSatisfy(Visit visit) const;

 private:
  static std::size_t IndexOf(ReservedPlace place) {
    return 2 * static_cast<std::size_t>(place.connection) + (place.isDouble ? 1 : 0);
  }
};

/// The connection between two tiles. Both ends are None if the tiles don't match.
struct TileConnection {
  data::DominoTileConnectionId parent = data::DominoTileConnectionId::None;
  data::DominoTileConnectionId child = data::DominoTileConnectionId::None;

  explicit operator bool() const { return parent != data::DominoTileConnectionId::None; }
};

/// The positions that a tile can take beside its parent, best first.
class PossiblePositions {
 public:
  void Add(const TableTilePosition& position) { _positions[_count++] = position; }

  const TableTilePosition* begin() const { return _positions.data(); }
  const TableTilePosition* end() const { return begin() + _count; }

 private:
  std::array<TableTilePosition, 3> _positions;
  std::size_t _count = 0;
};

/// The tiles of a round in the order of play, and how they are joined to a line. A turn of the line is 0 for straight
/// on, 1 for clockwise, and -1 for anticlockwise.
class TableLine {
 public:
  using ConnectionId = data::DominoTileConnectionId;

  int Count() const { return static_cast<int>(_tiles.size()); }
  TableTileInfo& operator[](int index) { return _tiles[static_cast<std::size_t>(index)]; }
  const TableTileInfo& operator[](int index) const { return _tiles[static_cast<std::size_t>(index)]; }

  /// Adds a tile without a position. If it doesn't match its parent, throws std::invalid_argument and leaves the line
  /// unchanged.
  void Add(const data::DominoTileSchema& values, int parentIndex, bool firstDoubleBecomesSpinner);
  void RemoveLast();
  void Clear();

  /// Returns the index of the spinner or, if there is none, of the first tile. Returns -1 if the table is empty.
  int CentreTileIndex() const { return _centreTileIndex; }

  /// Returns the index of a tile, or -1 if it is not on the table.
  int FindTile(const data::DominoTileSchema& values) const;

  /// Both ends are None for the first tile.
  TileConnection GetConnectionToParent(int tileIndex) const;

  /// Returns how a new tile could be joined to the tile at `parentIndex`.
  TileConnection FindCompatibleConnection(const data::DominoTileSchema& values, int parentIndex) const;

  /// Returns the positions that a tile can take beside its parent. `tileIndex` is -1 if it is not on the table yet.
  PossiblePositions GetPossiblePositionsForConnection(int tileIndex, int parentIndex, TileConnection connection,
                                                      bool preferHorizontalFlow) const;

  /// True if at least `minNumberOfTilesInBranchSegment` tiles before `newIndex` lie in a straight line, starting with
  /// `tileIndex`.
  bool TraverseBranchSegment(int tileIndex, int newIndex, int minNumberOfTilesInBranchSegment) const;

  /// Returns the first turn of a branch, seen from the centre tile, or 0 if it has none.
  int GetFirstRotationInBranch(ConnectionId branch) const;

  /// Returns the branch of the centre tile that leads to another tile, or None.
  ConnectionId FindBranchContaining(int tileIndex) const;

  static constexpr std::array Connections{ConnectionId::FirstEnd, ConnectionId::Side1, ConnectionId::SecondEnd,
                                          ConnectionId::Side2};

 private:
  /// A step from a tile to its neighbour.
  struct Step {
    int tileIndex;  // of the neighbour, or -1 if there is none
    int turn;
  };

  void JoinToParent(TableTileInfo& newTile);

  /// Returns any neighbour except `excludedIndex`, or -1.
  int FindNeighbour(int tileIndex, int excludedIndex) const;

  /// Returns the tile on the other side of `tileIndex`, or a negative number if there is none.
  int GetOppositeNeighbour(int tileIndex, int neighbourIndex) const;

  int GetTurnBetween(int tileIndex, int previousIndex) const;
  Step FindNextStep(int tileIndex, int previousIndex) const;
  bool IsNextTurnClockwise(int parentIndex, int excludedIndex) const;
  std::pair<int, int> FindLastTurns(int endIndex, int excludedIndex) const;

  std::vector<TableTileInfo> _tiles;
  int _firstDoubleIndex = -1;
  int _centreTileIndex = -1;
};

template <class Visit>
bool TableTileInfo::AllOpenPlacesSatisfy(Visit visit) const {
  for (ConnectionId id : TableLine::Connections) {
    if (ConnectedTileIndex(id) == Free &&
        !(visit(ReservedPlace{id, false}) && (Values.IsDouble() || visit(ReservedPlace{id, true})))) {
      return false;
    }
  }
  return true;
}

}  // namespace client
