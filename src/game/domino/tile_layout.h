#pragma once

#include "table_line.h"

namespace client {

/// How a line has to look.
struct TileLayoutRules {
  int TileBoundsMargin = 2;                         // cells that stay free around a tile
  int TileAxisAlignedBufferZoneAdditionalSize = 0;  // and so many more before its ends and sides
  bool PreferHorizontalFlow = false;                // it goes to and fro in rows
  bool KeepFirstRotationsInRootTileBranches = true;

  // So many tiles lie straight before the line turns.
  int MinNumberOfTilesInVerticalBranchSegment = 1;
  int MinNumberOfTilesInHorizontalBranchSegment = 2;
};

/// Looks for places on a grid, for one tile or for all of them, so that nothing is crowded and room is left for tiles
/// that may come. Each tile takes the first place that leaves one to all after it.
class TileLayout {
 public:
  using FirstRotations = std::array<int, 4>;  // of the centre tile's branches

  /// Branches whose first turn is known keep it.
  TileLayout(TableLine& line, const TileLayoutRules& rules, const FirstRotations& firstRotations)
      : _line(line), _rules(rules), _firstRotations(firstRotations) {}

  /// Lays all tiles anew. False if the grid is too small, or if more places would have to be tried to find out.
  bool TryFitTiles(GridPoint gridSize, int tries);

  /// Adds the last tile to those that have a place, within these bounds.
  bool TryFitLastTile(GridPoint gridSize, const GridRect& allTilesBounds);

  static TableTilePosition GetRootTilePosition(const data::DominoTileSchema& values, GridPoint gridSize);

 private:
  bool TryFitTile(int tileIndex, const GridRect& allTilesBounds);
  bool TryReservePlaces(int tileIndex, const GridRect& allTilesBounds);
  bool IsAllowedTurn(int tileIndex) const;
  bool IsClear(const TableTilePosition& position, int parentIndex, int count) const;
  bool IsInBufferZone(const GridRect& tile, const GridRect& other) const;
  bool DetectUndesirableShape() const;
  bool Fits(const GridRect& bounds) const { return bounds.width <= _gridSize.x && bounds.height <= _gridSize.y; }

  TableLine& _line;
  const TileLayoutRules& _rules;
  const FirstRotations& _firstRotations;
  GridPoint _gridSize;
  int _tries = 0;  // that are left
};

}  // namespace client
