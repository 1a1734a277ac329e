#pragma once

#include "client.h"
#include "engine/scene/pose.h"
#include "tile_layout.h"

namespace client {

/// Settings for DominoTableTilePacker. Lengths are in the units of the table.
struct TilePackerSettings : TileLayoutRules {
  /// Returns the settings for a game mode. In Classic mode, the line runs in rows; in the other modes, it grows
  /// wherever there is room.
  static TilePackerSettings For(data::DominoGameMode mode);

  int GridGrowStep = 2;
  bool CompactGridX = true;  // shrinks the grid to the width of the line
  bool CompactGridY = true;
  GridPoint startingGridSize{12, 12};
  GridPoint gridSizeOnFirstTile{12, 12};
  int maxConsecutiveNumberOfForcedGridGrowth = 1;  // before all tiles are laid out again
  bool firstTileForceXCentered = false;            // centres it on the table, not in the visible area
  float tileSize = 137;                            // width of a tile, including a small gap
  float tileThickness = 42;
  float tileBaseScale = 0.66f;
};

/// Lays out the line of tiles, and scales it so that it fills the visible area. Tiles are identified by their index in
/// the order of play. Any non-const call may move the tiles.
///
/// Poses are relative to the centre of the visible area.
class DominoTableTilePacker {
 public:
  using ConnectionId = data::DominoTileConnectionId;

  /// A tile that a new tile can be joined to, and the position that the new tile would take.
  struct CandidateParentTileInfo {
    int ParentTileIndex = -1;  // -1 for the first tile
    TileConnection Connection;
    TableTilePosition HypotheticalTilePosition;
  };

  /// An open end of the line. `connection` is the open end or side of the tile there. If there is only one tile on the
  /// table, `connection` is None, because both ends of the tile are open.
  struct FreeEnd {
    int tileIndex;
    ConnectionId connection;
  };

  explicit DominoTableTilePacker(const TilePackerSettings& settings) : _settings(settings) { ResetGrid(); }

  /// Switches to the rules of another game mode. The table must be empty.
  void SetSettings(const TilePackerSettings& settings);

  /// Sets the visible area of the table, and lays out all tiles again.
  void SetAreaRect(const draw::Rect& area);

  /// Removes all tiles.
  void Reset();

  /// Joins a tile to its parent; `parentIndex` is -1 for the first tile. If the tiles don't match, throws
  /// std::invalid_argument and leaves the line unchanged. If `deferredGridUpdateIsAllowed` is true, the tile goes where
  /// its hint was shown, and the layout makes room for the next tile later.
  void AddTile(const data::DominoTileSchema& values, int parentIndex, bool firstDoubleBecomesSpinner,
               bool deferredGridUpdateIsAllowed);

  /// Removes the last tile.
  void RemoveTile();

  /// Must be called every frame. Records how far the line has been scaled down, so that later layouts don't enlarge it.
  void Update();

  int TileCount() const { return _line.Count(); }
  float TileScale() const { return TileScaleAt(_additionalScale); }
  const TableTileInfo& GetTile(int index) const { return _line[index]; }

  Pose GetTileTransform(int index) const { return GetTileTransformByGridPosition(GetTile(index).Position); }
  Pose GetTileTransformByGridPosition(const TableTilePosition& position) const;
  Vector GetPositionByGridCoordinates(GridPoint point) const;

  /// Returns the index of a tile's parent, and how the two are joined. For the first tile, returns -1 and an empty
  /// connection.
  std::pair<int, TileConnection> GetParentTileConnection(int tileIndex) const;

  /// Returns all tiles on the table that a new tile can be joined to, and the position that it would take beside each.
  /// If there is no room reserved beside the last tile, first lays out all tiles again.
  std::vector<CandidateParentTileInfo> FindCandidateParentTilesForNewTile(const data::DominoTileSchema& values);
  bool CanConnect(const data::DominoTileSchema& values) const;
  std::vector<FreeEnd> GetFreeEnds() const;

  /// Zooms out until these positions are visible, too. If there are none, zooms back in on the line.
  void ZoomTilesToFitHypotheticalTiles(const std::vector<TableTilePosition>& positions);

 private:
  bool IsDeferredGridUpdateNeeded() const;
  void ResetGrid();
  void UpdateGrid();
  void ResizeGrid();
  void AddCellsToFillArea();
  void UpdateCellSize();
  bool TryPlaceLastTile(bool deferredGridUpdateIsAllowed);
  bool TryPlaceInReservedPosition();
  bool TryFitLastTile();
  GridRect GetLineBounds() const;
  void RecenterTiles();
  void RecordFirstTurnsOfBranches();
  void UpdateTilesCenterAndAdditionalScale(const GridRect& bounds);
  float TileScaleAt(float zoom) const;

  TilePackerSettings _settings;
  TableLine _line;
  draw::Rect _areaRect{0, 0, 1, 1};
  GridPoint _gridSize;
  float _gridCellSize = 0;
  float _additionalScale = 1;        // current zoom factor
  float _normalAdditionalScale = 1;  // zoom factor without hints
  float _minSeenTileScale = 0;
  draw::Point _tilesCenter;
  GridRect _lastAllTilesBounds;
  int _numForcedGridGrowth = 0;
  TileLayout::FirstRotations _currentFirstRotationsInCenterTileBranches{};
};

}  // namespace client
