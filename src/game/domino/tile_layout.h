#pragma once

#include "table_line.h"

namespace client {

/// Rules for the shape of the line of tiles.
struct TileLayoutRules {
  int TileBoundsMargin = 2;                         // free cells around a tile
  int TileAxisAlignedBufferZoneAdditionalSize = 0;  // additional free cells straight ahead of its ends and sides
  bool PreferHorizontalFlow = false;                // the line runs back and forth in rows
  bool KeepFirstRotationsInRootTileBranches = true;

  // Minimum number of tiles in a straight line before a turn.
  int MinNumberOfTilesInVerticalBranchSegment = 1;
  int MinNumberOfTilesInHorizontalBranchSegment = 2;
};

/// Places the tiles on a grid, with enough space between them. Each tile takes the first position that leaves room for
/// all later tiles.
class TileLayout {
 public:
  using FirstRotations = std::array<int, 4>;  // one for each branch that starts at the centre tile

  /// `firstRotations` contains the direction in which each branch has to turn first. 0 allows any direction.
  TileLayout(TableLine& line, const TileLayoutRules& rules, const FirstRotations& firstRotations)
      : _line(line), _rules(rules), _firstRotations(firstRotations) {}

  /// Lays out all tiles again. Returns false if the grid is too small, or if no layout is found after trying
  /// `maxAttempts` positions.
  bool TryFitTiles(GridPoint gridSize, int maxAttempts);

  /// Places the last tile without moving the others. `allTilesBounds` is the area that the others take up.
  bool TryFitLastTile(GridPoint gridSize, const GridRect& allTilesBounds);

  static TableTilePosition GetRootTilePosition(const data::DominoTileSchema& values, GridPoint gridSize);

 private:
  bool TryFitTile(int tileIndex, const GridRect& allTilesBounds);
  bool TryReservePlaces(int tileIndex, const GridRect& allTilesBounds);
  std::optional<TableTilePosition> FindFreePosition(int lastTileIndex, OpenPlace place,
                                                    const GridRect& allTilesBounds) const;
  bool IsDirectionAllowed(int tileIndex) const;
  bool IsSegmentLongEnough(int tileIndex) const;
  bool IsFirstTurnOfBranchUnchanged(int tileIndex) const;
  bool IsClear(const TableTilePosition& position, int parentIndex, int placedTileCount) const;
  bool DetectUndesirableShape() const;
  bool Fits(const GridRect& bounds) const { return bounds.width <= _gridSize.x && bounds.height <= _gridSize.y; }

  TableLine& _line;
  const TileLayoutRules& _rules;
  const FirstRotations& _firstRotations;
  GridPoint _gridSize;
  int _attemptsLeft = 0;
};

}  // namespace client
