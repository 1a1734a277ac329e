#pragma once

#include "client.h"
#include "engine/scene/pose.h"
#include "tile_layout.h"

namespace client {

/// What the packer has to know of the table and its tiles. Lengths are those of the table.
struct TilePackerSettings : TileLayoutRules {
  /// Classic goes to and fro in rows, the others wherever there is room.
  static TilePackerSettings For(data::DominoGameMode mode);

  int GridGrowStep = 2;
  bool CompactGridX = true;  // the grid is no wider than the line
  bool CompactGridY = true;
  GridPoint startingGridSize{12, 12};
  GridPoint gridSizeOnFirstTile{12, 12};
  int maxConsecutiveNumberOfForcedGridGrowth = 1;
  bool firstTileForceXCentered = false;  // on the table, not in the visible area
  float tileSize = 137;                  // its width, with a little room beside it
  float tileThickness = 42;
  float tileBaseScale = 0.66f;
};

/// Lays the line of Domino. It knows for each tile where it lies, and shows all of them as large as the table allows. A
/// tile goes by its index in the order in which they were laid. With each call that is not const others may move.
///
/// Poses go from the middle of the visible area.
class DominoTableTilePacker {
 public:
  using ConnectionId = data::DominoTileConnectionId;

  /// Where a new tile could be joined.
  struct CandidateParentTileInfo {
    int ParentTileIndex = -1;  // -1 if it would be the first
    TileConnection Connection;
    TableTilePosition HypotheticalTilePosition;
  };

  /// An open end of the line: both halves count at a side, and at a tile that lies alone.
  struct FreeEnd {
    int tileIndex;
    ConnectionId connection;
  };

  explicit DominoTableTilePacker(const TilePackerSettings& settings) : _settings(settings) { ResetGrid(); }

  /// Takes the rules of another game. The table has to be empty.
  void SetSettings(const TilePackerSettings& settings);

  /// Where the line can be seen, on the table. All tiles are laid anew.
  void SetAreaRect(const draw::Rect& area);
  void Reset();  // removes all tiles

  /// Appends a tile to another, or with -1 as the first. Throws if they don't match, and nothing has changed then. With
  /// `deferredGridUpdateIsAllowed` it takes the place that its hint has shown, and the others make room later.
  void AddTile(const data::DominoTileSchema& values, int parentIndex, bool firstDoubleBecomesSpinner,
               bool deferredGridUpdateIsAllowed);

  /// Takes the last tile back.
  void RemoveTile();

  /// Is called in each frame, with what is to be seen now. Tiles never become larger again.
  void Update();

  int TileCount() const { return _line.Count(); }
  float TileScale() const { return _additionalScale * 2 * _gridCellSize / _settings.tileSize; }
  const TableTileInfo& GetTile(int index) const { return _line[index]; }

  Pose GetTileTransform(int index) const { return GetTileTransformByGridPosition(GetTile(index).Position); }
  Pose GetTileTransformByGridPosition(const TableTilePosition& position) const;
  Vector GetPositionByGridCoordinates(draw::Point point) const;

  /// None, with -1, for the first tile.
  std::pair<int, TileConnection> GetParentTileConnection(int tileIndex) const;

  /// One for each tile to which this one can be joined, with the place that is kept free for it.
  std::vector<CandidateParentTileInfo> FindCandidateParentTilesForNewTile(const data::DominoTileSchema& values);
  bool CanBeJoined(const data::DominoTileSchema& values) const;
  std::vector<FreeEnd> GetFreeEnds() const;

  /// Shows these places as well or, without any, only the line.
  void ZoomTilesToFitHypotheticalTiles(const std::vector<TableTilePosition>& positions);

 private:
  bool IsDeferredGridUpdateNeeded() const;
  void ResetGrid();
  void UpdateGrid();
  void ResizeGrid();
  void AdjustGridSizeToAreaRect();
  void AdjustGridCellSizeToAreaRect();
  bool TryPlaceAsShown(int tileIndex);
  bool TryFitLastTile();
  void RecenterTiles();
  void UpdateFirstRotations();
  void UpdateTilesCenterAndAdditionalScale(const GridRect& bounds);

  TilePackerSettings _settings;
  TableLine _line;
  draw::Rect _areaRect{0, 0, 1, 1};
  GridPoint _gridSize;
  float _gridCellSize = 0;
  float _additionalScale = 1;        // with which the tiles are seen
  float _normalAdditionalScale = 1;  // the same without places for hints
  float _minSeenTileScale = 0;
  draw::Point _tilesCenter;
  GridRect _lastAllTilesBounds;
  int _numForcedGridGrowth = 0;
  TileLayout::FirstRotations _currentFirstRotationsInCenterTileBranches{};
};

}  // namespace client
