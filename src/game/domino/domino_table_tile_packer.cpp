#include "domino_table_tile_packer.h"

namespace client {

namespace {

constexpr float CellsPerTileWidth = 2;

// The grid has an even number of rows and columns, so that the first tile can lie exactly in the middle.
constexpr int RoundDownToEven(int n) { return n - n % 2; }
constexpr int RoundUpToEven(int n) { return n + n % 2; }

int CellsIn(float length, float cellSize) { return static_cast<int>(std::floor(length / cellSize)); }

}  // namespace

TilePackerSettings TilePackerSettings::For(data::DominoGameMode mode) {
  TilePackerSettings settings;
  if (mode == data::DominoGameMode::Classic) {
    settings.CompactGridX = false;
    settings.PreferHorizontalFlow = true;
    settings.TileAxisAlignedBufferZoneAdditionalSize = 1;
  }
  return settings;
}

void DominoTableTilePacker::SetSettings(const TilePackerSettings& settings) {
  _settings = settings;
  ResetGrid();
}

void DominoTableTilePacker::SetAreaRect(const draw::Rect& area) {
  _areaRect = area;
  if (area.width <= 0 || area.height <= 0) {
    _areaRect.width = 1;
    _areaRect.height = 1;
  }
  ResetGrid();
}

void DominoTableTilePacker::Reset() {
  _line.Clear();
  ResetGrid();
}

// Grid.

void DominoTableTilePacker::ResetGrid() {
  _numForcedGridGrowth = 0;
  _gridSize = _settings.startingGridSize;
  _additionalScale = 1;
  _normalAdditionalScale = 1;
  _currentFirstRotationsInCenterTileBranches = {};
  UpdateGrid();
  _minSeenTileScale = _settings.tileBaseScale;
  RecenterTiles();
}

/// Lays out all tiles again, and enlarges the grid until they fit.
void DominoTableTilePacker::UpdateGrid() {
  constexpr int MinAttempts = 100;  // enough for lines with few turns
  int attemptsLeft = 12000;         // takes less than 2 ms, so it doesn't delay a frame
  _gridCellSize = _settings.tileSize / CellsPerTileWidth * _settings.tileBaseScale;
  AddCellsToFillArea();
  UpdateCellSize();
  _numForcedGridGrowth = 0;
  TileLayout layout(_line, _settings, _currentFirstRotationsInCenterTileBranches);
  bool areTilesPlaced = TileCount() == 0;
  while (!areTilesPlaced) {
    int attemptsForThisGrid = attemptsLeft / 3;  // leaves some for larger grids
    areTilesPlaced = layout.TryFitTiles(_gridSize, std::max(attemptsForThisGrid, MinAttempts));
    if (!areTilesPlaced) {
      attemptsLeft -= attemptsForThisGrid;
      ResizeGrid();
    }
  }
}

/// Adds cells along the longer side of the area. All cells become smaller, so there may be room for more of them along
/// the other side, too.
void DominoTableTilePacker::ResizeGrid() {
  if (_areaRect.width > _areaRect.height) {
    _gridSize.x += _settings.GridGrowStep;
    _gridCellSize = _areaRect.width / static_cast<float>(_gridSize.x);
    _gridSize.y = RoundDownToEven(std::max(_gridSize.y, CellsIn(_areaRect.height, _gridCellSize)));
  } else {
    _gridSize.y += _settings.GridGrowStep;
    _gridCellSize = _areaRect.height / static_cast<float>(_gridSize.y);
    _gridSize.x = RoundDownToEven(std::max(_gridSize.x, CellsIn(_areaRect.width, _gridCellSize)));
  }
}

/// Adds columns and rows while there is room for more cells of the current size.
void DominoTableTilePacker::AddCellsToFillArea() {
  _gridSize.x = std::max(_gridSize.x, CellsIn(_areaRect.width, _gridCellSize));
  _gridSize.y = std::max(_gridSize.y, CellsIn(_areaRect.height, _gridCellSize));
}

/// Makes the cells as large as possible, and adds more where there is still room.
void DominoTableTilePacker::UpdateCellSize() {
  float maxCellWidth = _areaRect.width / static_cast<float>(_gridSize.x);
  float maxCellHeight = _areaRect.height / static_cast<float>(_gridSize.y);
  _gridCellSize = std::min(maxCellWidth, maxCellHeight);
  AddCellsToFillArea();
  _gridSize = {RoundDownToEven(_gridSize.x), RoundDownToEven(_gridSize.y)};
}

/// Fits the grid, the zoom and the centre to the line.
void DominoTableTilePacker::RecenterTiles() {
  RecordFirstTurnsOfBranches();
  if (TileCount() == 0) {
    _tilesCenter = {static_cast<float>(_gridSize.x) / 2, static_cast<float>(_gridSize.y) / 2};
    _lastAllTilesBounds = {};
    return;
  }
  _lastAllTilesBounds = GetLineBounds();
  int minColumns = _settings.CompactGridX ? 0 : _gridSize.x;
  int minRows = _settings.CompactGridY ? 0 : _gridSize.y;
  _gridSize = {std::max(minColumns, RoundUpToEven(_lastAllTilesBounds.width)),
               std::max(minRows, RoundUpToEven(_lastAllTilesBounds.height))};
  UpdateCellSize();
  UpdateTilesCenterAndAdditionalScale(_lastAllTilesBounds);
  _normalAdditionalScale = _additionalScale;
}

GridRect DominoTableTilePacker::GetLineBounds() const {
  GridRect bounds = _line[0].Position.Bounds();
  for (int i = 1; i < TileCount(); ++i) {
    bounds = bounds.Unite(_line[i].Position.Bounds());
  }
  return bounds;
}

void DominoTableTilePacker::RecordFirstTurnsOfBranches() {
  if (!_settings.KeepFirstRotationsInRootTileBranches) {
    return;
  }
  for (ConnectionId branch : TableLine::Connections) {
    int& firstTurn = _currentFirstRotationsInCenterTileBranches[static_cast<std::size_t>(branch)];
    firstTurn = TileCount() > 0 ? _line.GetFirstRotationInBranch(branch) : 0;
  }
}

// Tiles.

/// A grid update makes room for the next tile, but moves the whole line. After the player's own move, it is put off
/// until the next tile or hint, so that the new tile stays where the player has placed it.
void DominoTableTilePacker::AddTile(const data::DominoTileSchema& values, int parentIndex,
                                    bool firstDoubleBecomesSpinner, bool deferredGridUpdateIsAllowed) {
  bool wasUpdateDeferred = IsDeferredGridUpdateNeeded();
  int index = TileCount();
  _line.Add(values, parentIndex, firstDoubleBecomesSpinner);
  bool isNewCentre = _line.CentreTileIndex() == index;
  if (isNewCentre) {
    RecordFirstTurnsOfBranches();  // the layout keeps these turns, and the branches now start at this tile
  }
  bool isFirstTile = index == 0;
  if (isFirstTile) {
    _gridSize = _settings.gridSizeOnFirstTile;
  }
  bool isPlaced = !isFirstTile && !wasUpdateDeferred && TryPlaceLastTile(deferredGridUpdateIsAllowed);
  if (!isPlaced) {
    UpdateGrid();  // places all tiles
  }
  RecenterTiles();
}

/// True if a tile was placed without reserving places for the tiles that may be joined to it.
bool DominoTableTilePacker::IsDeferredGridUpdateNeeded() const {
  for (int i = 0; i < TileCount(); ++i) {
    const TableTileInfo& tile = _line[i];
    auto isUnreserved = [&](OpenPlace place) { return !tile.GetReservedPosition(place); };
    if (std::ranges::any_of(tile.GetOpenPlaces(), isUnreserved)) {
      return true;
    }
  }
  return false;
}

/// Places the last tile without moving the others.
bool DominoTableTilePacker::TryPlaceLastTile(bool deferredGridUpdateIsAllowed) {
  if (deferredGridUpdateIsAllowed && TryPlaceInReservedPosition()) {
    return true;
  }
  return TryFitLastTile();
}

/// Places the last tile where its hint was shown, even if that leaves no room for the next one.
bool DominoTableTilePacker::TryPlaceInReservedPosition() {
  int index = TileCount() - 1;
  TableTileInfo& tile = _line[index];
  auto [parentIndex, connection] = GetParentTileConnection(index);
  const std::optional<TableTilePosition>& reservedPosition =
      _line[parentIndex].GetReservedPosition({connection.parent, tile.Values.IsDouble()});
  if (!reservedPosition) {
    return false;
  }
  // The place was reserved for a tile that is joined at its first end. If this one is joined at its second end, it lies
  // the other way round, but the line turns in the same direction.
  int reservedRotation = reservedPosition->ParentRelativeRotation;
  for (const TableTilePosition& position :
       _line.GetPossiblePositionsForConnection(index, parentIndex, connection, _settings.PreferHorizontalFlow)) {
    if (position.ParentRelativeRotation == reservedRotation) {
      tile.Position = position;
      return true;
    }
  }
  return false;
}

/// Places the last tile so that there is room for the next one. If necessary, lets the line extend beyond the grid,
/// which RecenterTiles then enlarges. This makes all tiles smaller, so if it would happen too often, returns false: a
/// new layout of all tiles may need less space.
bool DominoTableTilePacker::TryFitLastTile() {
  TileLayout layout(_line, _settings, _currentFirstRotationsInCenterTileBranches);
  if (layout.TryFitLastTile(_gridSize, _lastAllTilesBounds)) {
    return true;
  }
  constexpr GridPoint Growth{4, 4};  // the length of a tile
  if (_numForcedGridGrowth < _settings.maxConsecutiveNumberOfForcedGridGrowth &&
      layout.TryFitLastTile(_gridSize + Growth, _lastAllTilesBounds)) {
    ++_numForcedGridGrowth;
    return true;
  }
  return false;
}

void DominoTableTilePacker::RemoveTile() {
  _line.RemoveLast();
  RecenterTiles();
}

std::pair<int, TileConnection> DominoTableTilePacker::GetParentTileConnection(int tileIndex) const {
  return {_line[tileIndex].ParentIndex, _line.GetConnectionToParent(tileIndex)};
}

// Possible moves.

std::vector<DominoTableTilePacker::CandidateParentTileInfo> DominoTableTilePacker::FindCandidateParentTilesForNewTile(
    const data::DominoTileSchema& values) {
  if (TileCount() == 0) {
    return {{.HypotheticalTilePosition = TileLayout::GetRootTilePosition(values, _gridSize)}};
  }
  if (IsDeferredGridUpdateNeeded()) {  // there are no places beside the last tile yet
    UpdateGrid();
    RecenterTiles();
  }
  std::vector<CandidateParentTileInfo> candidates;
  for (int i = 0; i < TileCount(); ++i) {
    if (TileConnection connection = _line.FindCompatibleConnection(values, i)) {
      candidates.push_back(
          {i, connection, _line[i].GetReservedPosition({connection.parent, values.IsDouble()}).value()});
    }
  }
  return candidates;
}

bool DominoTableTilePacker::CanConnect(const data::DominoTileSchema& values) const {
  if (TileCount() == 0) {
    return true;
  }
  for (int i = 0; i < TileCount(); ++i) {
    if (_line.FindCompatibleConnection(values, i)) {
      return true;
    }
  }
  return false;
}

std::vector<DominoTableTilePacker::FreeEnd> DominoTableTilePacker::GetFreeEnds() const {
  std::vector<FreeEnd> ends;
  for (int i = 0; i < TileCount(); ++i) {
    const TableTileInfo& tile = _line[i];
    auto isConnected = [&](ConnectionId id) { return tile.ConnectedTileIndex(id) >= 0; };
    auto connectedCount = std::ranges::count_if(TableLine::Connections, isConnected);
    bool isOnlyTile = connectedCount == 0;
    bool isEndOfLine = connectedCount == 1;  // a spinner with two neighbours is no end, although it has open places
    if (isOnlyTile) {
      ends.push_back({i, ConnectionId::None});
    } else if (isEndOfLine) {
      ConnectionId connected = *std::ranges::find_if(TableLine::Connections, isConnected);
      ends.push_back({i, GetOpposite(connected)});
    }
  }
  return ends;
}

// Zoom and poses.

void DominoTableTilePacker::ZoomTilesToFitHypotheticalTiles(const std::vector<TableTilePosition>& positions) {
  if (TileCount() > 0) {
    GridRect bounds = _lastAllTilesBounds;
    for (const TableTilePosition& position : positions) {
      bounds = bounds.Unite(position.Bounds());
    }
    UpdateTilesCenterAndAdditionalScale(bounds);
  }
}

void DominoTableTilePacker::Update() {
  if (TileCount() > 0) {
    _minSeenTileScale = std::min(_minSeenTileScale, TileScaleAt(_normalAdditionalScale));
  }
}

void DominoTableTilePacker::UpdateTilesCenterAndAdditionalScale(const GridRect& bounds) {
  draw::Point size{static_cast<float>(bounds.width), static_cast<float>(bounds.height)};
  float maxZoom = std::min(static_cast<float>(_gridSize.x) / size.x, static_cast<float>(_gridSize.y) / size.y);
  // Fill the area, but never enlarge the tiles again.
  _additionalScale = maxZoom * std::min(1.0f, _minSeenTileScale / TileScaleAt(maxZoom));
  _tilesCenter = draw::Point{static_cast<float>(bounds.x), static_cast<float>(bounds.y)} + size * 0.5f;
}

float DominoTableTilePacker::TileScaleAt(float zoom) const {
  return zoom * CellsPerTileWidth * _gridCellSize / _settings.tileSize;
}

Vector DominoTableTilePacker::GetPositionByGridCoordinates(GridPoint point) const {
  float cellSize = _additionalScale * _gridCellSize;
  float cellsFromCentreX = static_cast<float>(point.x) - _tilesCenter.x;
  float cellsFromCentreY = static_cast<float>(point.y) - _tilesCenter.y;
  return {cellSize * cellsFromCentreX, -cellSize * cellsFromCentreY, 0};
}

Pose DominoTableTilePacker::GetTileTransformByGridPosition(const TableTilePosition& position) const {
  // If a tile is not rotated, its first end is at the top.
  static constexpr float AngleByOrientation[] = {180, 0, -90, 90};  // second end up, down, right, left
  Pose pose;
  pose.position = GetPositionByGridCoordinates(position.Coordinates);
  if (TileCount() <= 1 && _settings.firstTileForceXCentered) {
    pose.position.x -= _areaRect.Centre().x;  // from the centre of the area to that of the table
  }
  pose.scale = TileScale();
  pose.position.z = pose.scale * _settings.tileThickness;
  pose.rotation = Rotation::Around({0, 0, 1}, AngleByOrientation[static_cast<std::size_t>(position.Orientation)]);
  return pose;
}

}  // namespace client
