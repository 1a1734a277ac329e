#include "domino_table_tile_packer.h"

namespace client {

namespace {

constexpr int Even(int n) { return n - n % 2; }
constexpr int EvenAbove(int n) { return n + n % 2; }

int CellsIn(float length, float cell) { return static_cast<int>(std::floor(length / cell)); }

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

// The grid.

void DominoTableTilePacker::ResetGrid() {
  _numForcedGridGrowth = 0;
  _gridSize = _settings.startingGridSize;
  _additionalScale = _normalAdditionalScale = 1;
  _currentFirstRotationsInCenterTileBranches = {};
  UpdateGrid();
  _minSeenTileScale = _settings.tileBaseScale;
  RecenterTiles();
}

/// Lays all tiles anew, on a grid that is as large as they need.
void DominoTableTilePacker::UpdateGrid() {
  _gridCellSize = _settings.tileSize * 0.5f * _settings.tileBaseScale;
  AdjustGridSizeToAreaRect();
  AdjustGridCellSizeToAreaRect();
  _gridSize = {Even(_gridSize.x), Even(_gridSize.y)};
  _numForcedGridGrowth = 0;
  constexpr int Enough = 100;  // for lines that hardly turn
  int tries = 12000;           // in less than two milliseconds, so that no frame has to wait
  TileLayout layout(_line, _settings, _currentFirstRotationsInCenterTileBranches);
  while (TileCount() > 0 && !layout.TryFitTiles(_gridSize, std::max(tries / 3, Enough))) {
    tries -= tries / 3;
    ResizeGrid();
  }
}

void DominoTableTilePacker::ResizeGrid() {
  if (_areaRect.width > _areaRect.height) {
    _gridSize.x += _settings.GridGrowStep;
    _gridCellSize = _areaRect.width / static_cast<float>(_gridSize.x);
    _gridSize.y = Even(std::max(_gridSize.y, CellsIn(_areaRect.height, _gridCellSize)));
  } else {
    _gridSize.y += _settings.GridGrowStep;
    _gridCellSize = _areaRect.height / static_cast<float>(_gridSize.y);
    _gridSize.x = Even(std::max(_gridSize.x, CellsIn(_areaRect.width, _gridCellSize)));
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
    _lastAllTilesBounds = _lastAllTilesBounds.With(_line[i].Position.Bounds());
  }
  GridPoint needed{EvenAbove(_lastAllTilesBounds.width), EvenAbove(_lastAllTilesBounds.height)};
  _gridSize = {_settings.CompactGridX ? needed.x : std::max(_gridSize.x, needed.x),
               _settings.CompactGridY ? needed.y : std::max(_gridSize.y, needed.y)};
  AdjustGridCellSizeToAreaRect();
  AdjustGridCellSizeToAreaRect();
  _gridSize = {Even(_gridSize.x), Even(_gridSize.y)};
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

// The tiles.

void DominoTableTilePacker::AddTile(const data::DominoTileSchema& values, int parentIndex,
                                    bool firstDoubleBecomesSpinner, bool deferredGridUpdateIsAllowed) {
  bool isUpdateNeeded = IsDeferredGridUpdateNeeded();
  int index = TileCount();
  _line.Add(values, parentIndex, firstDoubleBecomesSpinner);
  if (_line.CentreTileIndex() == index) {
    UpdateFirstRotations();
  }
  if (index == 0) {
    _gridSize = _settings.gridSizeOnFirstTile;
    UpdateGrid();
  } else if (isUpdateNeeded || (!(deferredGridUpdateIsAllowed && TryPlaceAsShown(index)) && !TryFitLastTile())) {
    UpdateGrid();
  }
  RecenterTiles();
}

/// Where a tile has no place kept free for those that may come next, the layout was put off.
bool DominoTableTilePacker::IsDeferredGridUpdateNeeded() const {
  for (int i = 0; i < TileCount(); ++i) {
    const TableTileInfo& tile = _line[i];
    if (!tile.ForEachOpenPlace([&](ReservedPlace place) { return tile.PlaceFor(place).has_value(); })) {
      return true;
    }
  }
  return false;
}

/// The player has seen this place, so the tile lies there whatever comes after it.
bool DominoTableTilePacker::TryPlaceAsShown(int tileIndex) {
  TableTileInfo& tile = _line[tileIndex];
  auto [parentIndex, connection] = GetParentTileConnection(tileIndex);
  const std::optional<TableTilePosition>& shown =
      _line[parentIndex].PlaceFor({connection.parent, tile.Values.IsDouble()});
  if (shown) {
    for (const TableTilePosition& position :
         _line.GetPossiblePositionsForConnection(tileIndex, parentIndex, connection, _settings.PreferHorizontalFlow)) {
      if (position.ParentRelativeRotation == shown->ParentRelativeRotation) {
        tile.Position = position;
        return true;
      }
    }
  }
  return false;
}

/// Lets all others lie where they are. Now and then the grid may grow for that.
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

// Where tiles could go.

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
      candidates.push_back({i, connection, _line[i].PlaceFor({connection.parent, values.IsDouble()}).value()});
    }
  }
  return candidates;
}

bool DominoTableTilePacker::CanBeJoined(const data::DominoTileSchema& values) const {
  bool canBeJoined = TileCount() == 0;
  for (int i = 0; i < TileCount() && !canBeJoined; ++i) {
    canBeJoined = static_cast<bool>(_line.FindCompatibleConnection(values, i, TableTileInfo::Free));
  }
  return canBeJoined;
}

std::vector<DominoTableTilePacker::FreeEnd> DominoTableTilePacker::GetFreeEnds() const {
  std::vector<FreeEnd> ends;
  for (int i = 0; i < TileCount(); ++i) {
    const TableTileInfo& tile = _line[i];
    auto isJoined = [&](ConnectionId id) { return tile.At(id) >= 0; };
    auto joined = std::ranges::count_if(TableLine::Connections, isJoined);
    if (joined < 2) {
      ends.push_back(
          {i, joined == 0 ? ConnectionId::None : GetOpposite(*std::ranges::find_if(TableLine::Connections, isJoined))});
    }
  }
  return ends;
}

// What is to be seen.

void DominoTableTilePacker::ZoomTilesToFitHypotheticalTiles(const std::vector<TableTilePosition>& positions) {
  if (TileCount() > 0) {
    GridRect bounds = _lastAllTilesBounds;
    for (const TableTilePosition& position : positions) {
      bounds = bounds.With(position.Bounds());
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
  float cell = _additionalScale * _gridCellSize;
  return {cell * (point.x - _tilesCenter.x), -cell * (point.y - _tilesCenter.y), 0};
}

/// A tile stands with its first end up if it is not turned.
Pose DominoTableTilePacker::GetTileTransformByGridPosition(const TableTilePosition& position) const {
  static constexpr float Turns[] = {180, 0, -90, 90};  // by orientation
  Pose pose;
  pose.position = GetPositionByGridCoordinates(
      {static_cast<float>(position.Coordinates.x), static_cast<float>(position.Coordinates.y)});
  if (TileCount() <= 1 && _settings.firstTileForceXCentered) {
    pose.position.x -= _areaRect.Centre().x;
  }
  pose.scale = TileScale();
  pose.position.z = pose.scale * _settings.tileThickness;
  pose.rotation = Rotation::Around({0, 0, 1}, Turns[static_cast<std::size_t>(position.Orientation)]);
  return pose;
}

}  // namespace client
