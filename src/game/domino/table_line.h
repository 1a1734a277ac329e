#pragma once

#include <array>
#include <optional>
#include <vector>

#include "table_tile_position.h"

namespace client {

/// A place that is kept free for a tile that may come.
struct ReservedPlace {
  data::DominoTileConnectionId connection;
  bool isDouble;  // it is for doubles, which lie across
};

/// A tile on the table: to which others it is joined, and where it lies.
struct TableTileInfo {
  using ConnectionId = data::DominoTileConnectionId;

  static constexpr int Free = -1;
  static constexpr int Invalid = -2;  // nothing may ever be joined there

  data::DominoTileSchema Values;
  int ParentIndex = -1;
  bool Spinner = false;
  std::array<int, 4> ConnectedTilesIndices{Free, Free, Free, Free};  // by connection
  TableTilePosition Position{};
  std::array<std::optional<TableTilePosition>, 8> Reserved{};  // by connection, for each kind of tile

  int& At(ConnectionId id) { return ConnectedTilesIndices[static_cast<std::size_t>(id)]; }
  int At(ConnectionId id) const { return ConnectedTilesIndices[static_cast<std::size_t>(id)]; }

  /// None if they are not joined.
  ConnectionId FindConnectionToOtherTile(int index) const;

  std::optional<TableTilePosition>& PlaceFor(ReservedPlace place) { return Reserved[IndexOf(place)]; }
  const std::optional<TableTilePosition>& PlaceFor(ReservedPlace place) const { return Reserved[IndexOf(place)]; }

  /// Calls `visit` with each place where a tile may still be joined, until it gives false. Tells whether it never did.
  template <class Visit>
  bool ForEachOpenPlace(Visit visit) const;

 private:
  static std::size_t IndexOf(ReservedPlace place) {
    return 2 * static_cast<std::size_t>(place.connection) + (place.isDouble ? 1 : 0);
  }
};

/// How two tiles are joined. With none, they don't fit.
struct TileConnection {
  data::DominoTileConnectionId parent = data::DominoTileConnectionId::None;
  data::DominoTileConnectionId child = data::DominoTileConnectionId::None;

  explicit operator bool() const { return parent != data::DominoTileConnectionId::None; }
};

/// Where a tile may lie beside its parent, the best place first.
class PossiblePositions {
 public:
  void Add(const TableTilePosition& position) { _positions[_count++] = position; }

  const TableTilePosition* begin() const { return _positions.data(); }
  const TableTilePosition* end() const { return begin() + _count; }

 private:
  std::array<TableTilePosition, 3> _positions;
  std::size_t _count = 0;
};

/// The tiles of a round, in the order in which they were laid, and how the line goes through them. Where the line turns
/// is told as by TableTilePosition::ParentRelativeRotation.
class TableLine {
 public:
  using ConnectionId = data::DominoTileConnectionId;

  int Count() const { return static_cast<int>(_tiles.size()); }
  TableTileInfo& operator[](int index) { return _tiles[static_cast<std::size_t>(index)]; }
  const TableTileInfo& operator[](int index) const { return _tiles[static_cast<std::size_t>(index)]; }

  /// Appends a tile that has no place yet. Throws if it does not fit to its parent, and nothing has changed then.
  void Add(const data::DominoTileSchema& values, int parentIndex, bool firstDoubleBecomesSpinner);
  void RemoveLast();
  void Clear();

  /// The first tile or, once there is one, the spinner. -1 without tiles.
  int CentreTileIndex() const { return _centreTileIndex; }

  /// The index of a tile, or -1 if it is not on the table.
  int FindTile(const data::DominoTileSchema& values) const;

  /// Where a tile is joined to its parent or, with TableTileInfo::Free for its own index, could be.
  TileConnection FindCompatibleConnection(const data::DominoTileSchema& values, int parentIndex,
                                          int compatibleChildIndex) const;

  /// `tileIndex` is the one that is to lie there, or -1 if it is not on the table.
  PossiblePositions GetPossiblePositionsForConnection(int tileIndex, int parentIndex, TileConnection connection,
                                                      bool preferHorizontalFlow) const;

  /// Whether so many tiles before a new one lie straight. The first of them is `tileIndex`, the new one `newIndex`.
  bool TraverseBranchSegment(int tileIndex, int newIndex, int minNumberOfTilesInBranchSegment) const;

  /// Where the line turns first on its way from the centre tile, or 0.
  int GetFirstRotationInBranch(ConnectionId branch) const;

  /// None if the line does not lead there straight through all tiles.
  ConnectionId GetCentreTileConnectionLeadingToOtherTile(int tileIndex) const;

  static constexpr std::array Connections{ConnectionId::FirstEnd, ConnectionId::Side1, ConnectionId::SecondEnd,
                                          ConnectionId::Side2};

 private:
  int FindNeighbour(int tileIndex, int exceptIndex) const;
  int GetTurnBetween(int tileIndex, int previousIndex) const;
  bool NextTurnIsClockwise(int parentIndex, int exceptIndex) const;

  std::vector<TableTileInfo> _tiles;
  int _firstDoubleIndex = -1;
  int _centreTileIndex = -1;
};

template <class Visit>
bool TableTileInfo::ForEachOpenPlace(Visit visit) const {
  for (ConnectionId id : TableLine::Connections) {
    if (At(id) == Free && !(visit(ReservedPlace{id, false}) && (Values.IsDouble() || visit(ReservedPlace{id, true})))) {
      return false;
    }
  }
  return true;
}

}  // namespace client
