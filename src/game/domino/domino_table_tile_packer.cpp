#include "domino_table_tile_packer.h"

namespace client {

namespace {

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
    _areaRect.width = _areaRect.height = 1;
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
  _additionalScale = _normalAdditionalScale = 1;
  _currentFirstRotationsInCenterTileBranches = {};
  UpdateGrid();
  _minSeenTileScale = _settings.tileBaseScale;
  RecenterTiles();
}

/// Lays out all tiles again, and enlarges the grid until they fit.
void DominoTableTilePacker::UpdateGrid() {
  _gridCellSize = _settings.tileSize * 0.5f * _settings.tileBaseScale;
  AdjustGridSizeToAreaRect();
  AdjustGridCellSizeToAreaRect();
  _gridSize = {RoundDownToEven(_gridSize.x), RoundDownToEven(_gridSize.y)};
  _numForcedGridGrowth = 0;
  constexpr int MinAttempts = 100;  // enough for lines with few turns
  int attemptsLeft = 12000;         // takes less than 2 ms, so it doesn't delay a frame
  TileLayout layout(_line, _settings, _currentFirstRotationsInCenterTileBranches);
  while (TileCount() > 0 && !layout.TryFitTiles(_gridSize, std::max(attemptsLeft / 3, MinAttempts))) {
    attemptsLeft -= attemptsLeft / 3;
    ResizeGrid();
  }
}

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

void DominoTableTilePacker::AdjustGridSizeToAreaRect() {
  _gridSize.x = std::max(_gridSize.x, CellsIn(_areaRect.width, _gridCellSize));
  _gridSize.y = std::max(_gridSize.y, CellsIn(_areaRect.height, _gridCellSize));
}

void DominoTableTilePacker::AdjustGridCellSizeToAreaRect() {
  _gridCellSize =
      std::min(_areaRect.width / static_cast<float>(_gridSize.x), _areaRect.height / static_cast<float>(_gridSize.y));
  AdjustGridSizeToAreaRect();
}

void DominoTableTilePacker::RecenterTiles() {
  UpdateFirstRotations();
  if (TileCount() == 0) {
    _tilesCenter = {static_cast<float>(_gridSize.x) / 2, static_cast<float>(_gridSize.y) / 2};
    _lastAllTilesBounds = {};
    return;
  }
  _lastAllTilesBounds = _line[0].Position.Bounds();
  for (int i = 1; i < TileCount(); ++i) {
    _lastAllTilesBounds = _lastAllTilesBounds.Unite(_line[i].Position.Bounds());
  }
  GridPoint requiredSize{RoundUpToEven(_lastAllTilesBounds.width), RoundUpToEven(_lastAllTilesBounds.height)};
  _gridSize = {_settings.CompactGridX ? requiredSize.x : std::max(_gridSize.x, requiredSize.x),
               _settings.CompactGridY ? requiredSize.y : std::max(_gridSize.y, requiredSize.y)};
  AdjustGridCellSizeToAreaRect();
  AdjustGridCellSizeToAreaRect();
  _gridSize = {RoundDownToEven(_gridSize.x), RoundDownToEven(_gridSize.y)};
  UpdateTilesCenterAndAdditionalScale(_lastAllTilesBounds);
  _normalAdditionalScale = _additionalScale;
}

void DominoTableTilePacker::UpdateFirstRotations() {
  if (_settings.KeepFirstRotationsInRootTileBranches) {
    for (ConnectionId branch : TableLine::Connections) {
      _currentFirstRotationsInCenterTileBranches[static_cast<std::size_t>(branch)] =
          TileCount() > 0 ? _line.GetFirstRotationInBranch(branch) : 0;
    }
  }
}

// Tiles.

void DominoTableTilePacker::AddTile(const data::DominoTileSchema& values, int parentIndex,
                                    bool firstDoubleBecomesSpinner, bool canDeferGridUpdate) {
  bool isUpdateNeeded = IsDeferredGridUpdateNeeded();
  int index = TileCount();
  _line.Add(values, parentIndex, firstDoubleBecomesSpinner);
  if (_line.CentreTileIndex() == index) {
    UpdateFirstRotations();
  }
  if (index == 0) {
    _gridSize = _settings.gridSizeOnFirstTile;
    UpdateGrid();
  } else if (isUpdateNeeded || (!(canDeferGridUpdate && TryPlaceAsHinted(index)) && !TryFitLastTile())) {
    UpdateGrid();
  }
  RecenterTiles();
}

/// True if an open end has no reserved place, because its tile was added without updating the layout.
bool DominoTableTilePacker::IsDeferredGridUpdateNeeded() const {
  for (int i = 0; i < TileCount(); ++i) {
    const TableTileInfo& tile = _line[i];
    if (!tile.AllOpenPlacesSatisfy([&](ReservedPlace place) { return tile.GetReservedPosition(place).has_value(); })) {
      return true;
    }
  }
  return false;
}

/// Places a tile where its hint was shown, even if that leaves no room for the next tile.
bool DominoTableTilePacker::TryPlaceAsHinted(int tileIndex) {
  TableTileInfo& tile = _line[tileIndex];
  auto [parentIndex, connection] = GetParentTileConnection(tileIndex);
  const std::optional<TableTilePosition>& hintedPosition =
      _line[parentIndex].GetReservedPosition({connection.parent, tile.Values.IsDouble()});
  if (hintedPosition) {
    for (const TableTilePosition& position :
         _line.GetPossiblePositionsForConnection(tileIndex, parentIndex, connection, _settings.PreferHorizontalFlow)) {
      if (position.ParentRelativeRotation == hintedPosition->ParentRelativeRotation) {
        tile.Position = position;
        return true;
      }
    }
  }
  return false;
}

/// Places the last tile without moving the others. The grid may grow for this, but only a limited number of times in a
/// row.
bool DominoTableTilePacker::TryFitLastTile() {
  TileLayout layout(_line, _settings, _currentFirstRotationsInCenterTileBranches);
  if (layout.TryFitLastTile(_gridSize, _lastAllTilesBounds)) {
    return true;
  }
  constexpr GridPoint Growth{4, 4};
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
  int parentIndex = _line[tileIndex].ParentIndex;
  if (parentIndex < 0) {
    return {-1, {}};
  }
  return {parentIndex,
          {_line[parentIndex].FindConnectionToOtherTile(tileIndex),
           _line[tileIndex].FindConnectionToOtherTile(parentIndex)}};
}

// Possible moves.

std::vector<DominoTableTilePacker::CandidateParentTileInfo> DominoTableTilePacker::FindCandidateParentTilesForNewTile(
    const data::DominoTileSchema& values) {
  if (TileCount() == 0) {
    return {{.HypotheticalTilePosition = TileLayout::GetRootTilePosition(values, _gridSize)}};
  }
  if (IsDeferredGridUpdateNeeded()) {
    UpdateGrid();
    RecenterTiles();
  }
  std::vector<CandidateParentTileInfo> candidates;
  for (int i = 0; i < TileCount(); ++i) {
    if (TileConnection connection = _line.FindCompatibleConnection(values, i, TableTileInfo::Free)) {
      candidates.push_back(
          {i, connection, _line[i].GetReservedPosition({connection.parent, values.IsDouble()}).value()});
    }
  }
  return candidates;
}

bool DominoTableTilePacker::CanConnect(const data::DominoTileSchema& values) const {
  bool canConnect = TileCount() == 0;
  for (int i = 0; i < TileCount() && !canConnect; ++i) {
    canConnect = static_cast<bool>(_line.FindCompatibleConnection(values, i, TableTileInfo::Free));
  }
  return canConnect;
}

std::vector<DominoTableTilePacker::FreeEnd> DominoTableTilePacker::GetFreeEnds() const {
  std::vector<FreeEnd> ends;
  for (int i = 0; i < TileCount(); ++i) {
    const TableTileInfo& tile = _line[i];
    auto isConnected = [&](ConnectionId id) { return tile.ConnectedTileIndex(id) >= 0; };
    auto connectedCount = std::ranges::count_if(TableLine::Connections, isConnected);
    if (connectedCount < 2) {
      ends.push_back({i, connectedCount == 0
                             ? ConnectionId::None
                             : GetOpposite(*std::ranges::find_if(TableLine::Connections, isConnected))});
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
    _minSeenTileScale = std::min(_minSeenTileScale, _normalAdditionalScale * 2 * _gridCellSize / _settings.tileSize);
  }
}

void DominoTableTilePacker::UpdateTilesCenterAndAdditionalScale(const GridRect& bounds) {
  draw::Point size{static_cast<float>(bounds.width), static_cast<float>(bounds.height)};
  _additionalScale = std::min(static_cast<float>(_gridSize.x) / size.x, static_cast<float>(_gridSize.y) / size.y);
  _additionalScale *= std::min(1.0f, _minSeenTileScale / TileScale());
  _tilesCenter = draw::Point{static_cast<float>(bounds.x), static_cast<float>(bounds.y)} + size * 0.5f;
}

Vector DominoTableTilePacker::GetPositionByGridCoordinates(draw::Point point) const {
  float cellSize = _additionalScale * _gridCellSize;
  return {cellSize * (point.x - _tilesCenter.x), -cellSize * (point.y - _tilesCenter.y), 0};
}

/// The first end of an unrotated tile is at the top.
Pose DominoTableTilePacker::GetTileTransformByGridPosition(const TableTilePosition& position) const {
  static constexpr float OrientationAngles[] = {180, 0, -90, 90};  // by TableTileOrientation
  Pose pose;
  pose.position = GetPositionByGridCoordinates(
      {static_cast<float>(position.Coordinates.x), static_cast<float>(position.Coordinates.y)});
  if (TileCount() <= 1 && _settings.firstTileForceXCentered) {
    pose.position.x -= _areaRect.Centre().x;
  }
  pose.scale = TileScale();
  pose.position.z = pose.scale * _settings.tileThickness;
  pose.rotation = Rotation::Around({0, 0, 1}, OrientationAngles[static_cast<std::size_t>(position.Orientation)]);
  return pose;
}

}  // namespace client
