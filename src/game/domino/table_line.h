#pragma once

#include <array>
#include <optional>
#include <vector>

#include "table_tile_position.h"

namespace client {

/// A list without memory allocations, for the many attempts to lay out the tiles.
template <class T, std::size_t Capacity>
class ShortList {
 public:
  void Add(const T& item) { _items[_count++] = item; }

  const T* begin() const { return _items.data(); }
  const T* end() const { return begin() + _count; }

 private:
  std::array<T, Capacity> _items{};
  std::size_t _count = 0;
};

/// A place beside a tile where another one can be joined.
struct OpenPlace {
  data::DominoTileConnectionId connection;
  bool isDouble;  // doubles lie crosswise
};

using OpenPlaces = ShortList<OpenPlace, 8>;  // up to two for each ConnectionId

/// A tile on the table, with its neighbours and its position.
struct TableTileInfo {
  using ConnectionId = data::DominoTileConnectionId;

  static constexpr int Free = -1;
  static constexpr int Invalid = -2;  // no tile can be joined on this side

  data::DominoTileSchema Values;
  int ParentIndex = -1;
  bool Spinner = false;  // whether the line can branch here; true for at most one double in a round
  std::array<int, 4> ConnectedTilesIndices{Free, Free, Free, Free};  // by ConnectionId
  TableTilePosition Position{};
  std::array<std::optional<TableTilePosition>, 8> ReservedPositions{};  // by ConnectionId, for normal tiles and doubles

  int& ConnectedTileIndex(ConnectionId id) { return ConnectedTilesIndices[static_cast<std::size_t>(id)]; }
  int ConnectedTileIndex(ConnectionId id) const { return ConnectedTilesIndices[static_cast<std::size_t>(id)]; }

  /// Returns the end or side of this tile to which the tile at `index` is joined, or None.
  ConnectionId FindConnectionToOtherTile(int index) const;

  std::optional<TableTilePosition>& GetReservedPosition(OpenPlace place) { return ReservedPositions[IndexOf(place)]; }
  const std::optional<TableTilePosition>& GetReservedPosition(OpenPlace place) const {
    return ReservedPositions[IndexOf(place)];
  }

  OpenPlaces GetOpenPlaces() const;

 private:
  static std::size_t IndexOf(OpenPlace place) {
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
using PossiblePositions = ShortList<TableTilePosition, 3>;

/// The tiles of a round in the order of play, and how they are joined into a line. The direction of a turn is 1 for
/// clockwise, -1 for anticlockwise, and 0 if the line runs straight on.
class TableLine {
 public:
  using ConnectionId = data::DominoTileConnectionId;

  int Count() const { return static_cast<int>(_tiles.size()); }
  TableTileInfo& operator[](int index) { return _tiles[static_cast<std::size_t>(index)]; }
  const TableTileInfo& operator[](int index) const { return _tiles[static_cast<std::size_t>(index)]; }

  /// Joins a tile to its parent. The caller has to set the tile's position on the grid afterwards. If the tiles don't
  /// match, throws std::invalid_argument and leaves the line unchanged.
  void Add(const data::DominoTileSchema& values, int parentIndex, bool firstDoubleBecomesSpinner);
  void RemoveLast();
  void Clear();

  /// Returns the index of the spinner, which is the double where the line can branch. Without a spinner, returns the
  /// index of the first tile, or -1 if the table is empty.
  int CentreTileIndex() const;

  /// Returns the index of a tile, or -1 if it is not on the table.
  int FindTile(const data::DominoTileSchema& values) const;

  /// Both ends are None for the first tile.
  TileConnection GetConnectionToParent(int tileIndex) const;

  /// Returns which end of a new tile matches which end or side of the tile at `parentIndex`.
  TileConnection FindCompatibleConnection(const data::DominoTileSchema& values, int parentIndex) const;

  /// Returns the positions that a tile can take beside its parent. `tileIndex` is -1 for a tile that is not on the
  /// table yet.
  PossiblePositions GetPossiblePositionsForConnection(int tileIndex, int parentIndex, TileConnection connection,
                                                      bool preferHorizontalFlow) const;

  /// Follows the line from `previousIndex` to `tileIndex` and beyond. Returns true if it runs straight for at least
  /// `minNumberOfTilesInBranchSegment` tiles, starting with `tileIndex`.
  bool TraverseBranchSegment(int tileIndex, int previousIndex, int minNumberOfTilesInBranchSegment) const;

  /// Returns the direction of a branch's first turn, starting from the centre tile, or 0 if the branch is straight.
  int GetFirstRotationInBranch(ConnectionId branch) const;

  /// Returns the branch that leads from the centre tile to the given tile, or None.
  ConnectionId FindBranchContaining(int tileIndex) const;

  static constexpr std::array Connections{ConnectionId::FirstEnd, ConnectionId::Side1, ConnectionId::SecondEnd,
                                          ConnectionId::Side2};

 private:
  /// A step from a tile to its neighbour.
  struct Step {
    int tileIndex;  // of the neighbour, or -1 if there is none
    int turn;
  };

  /// The directions of the last two turns of the line, or 0 for a missing turn.
  struct LastTurns {
    int last = 0;
    int secondToLast = 0;
  };

  void JoinToParent(TableTileInfo& newTile);

  /// Returns any neighbour except `excludedIndex`, or -1.
  int FindNeighbour(int tileIndex, int excludedIndex) const;

  /// Returns the neighbour opposite `neighbourIndex`, or a negative number if there is none.
  int GetOppositeNeighbour(int tileIndex, int neighbourIndex) const;

  int GetTurnBetween(int tileIndex, int previousIndex) const;
  Step FindNextStep(int tileIndex, int previousIndex) const;
  bool IsNextTurnClockwise(int parentIndex, int nextTileIndex) const;
  LastTurns FindLastTurns(int endIndex, int nextTileIndex) const;

  std::vector<TableTileInfo> _tiles;
  int _firstDoubleIndex = -1;
};

inline OpenPlaces TableTileInfo::GetOpenPlaces() const {
  OpenPlaces places;
  for (ConnectionId id : TableLine::Connections) {
    bool isOpen = ConnectedTileIndex(id) == Free;
    if (isOpen) {
      places.Add({.connection = id, .isDouble = false});
    }
    if (isOpen && !Values.IsDouble()) {  // there is only one double of each number
      places.Add({.connection = id, .isDouble = true});
    }
  }
  return places;
}

}  // namespace client
