#include "domino_line.h"

#include <algorithm>

namespace service {

std::vector<data::DominoTileSchema> MakeFullTileSet() {
  constexpr int MaxNumber = 6;
  std::vector<data::DominoTileSchema> tiles;
  for (int first = 0; first <= MaxNumber; ++first) {
    for (int second = first; second <= MaxNumber; ++second) {
      tiles.push_back({.FirstEnd = first, .SecondEnd = second});
    }
  }
  return tiles;
}

bool DominoLine::Fits(const Tile& tile) const { return _tiles.empty() || (GetPipNumbers(tile) & _openNumbers).any(); }

/// Returns the pip number at which `tile` can connect to the tile at `index`, if any.
std::optional<int> DominoLine::FindMatchingNumber(const Tile& tile, int index) const {
  if (index < 0 || index >= std::ssize(_tiles)) {
    return {};
  }
  const Tile& other = _tiles[index].Tile;
  for (int number : {other.FirstEnd, other.SecondEnd}) {
    bool isOnTile = tile.FirstEnd == number || tile.SecondEnd == number;
    if (isOnTile && IsOpen(index, number)) {
      return number;
    }
  }
  return {};
}

/// Returns true if the tile at `index` has a free side with this number.
bool DominoLine::IsOpen(int index, int number) const {
  const Connections& connections = _connections[index];
  if (_tiles[index].Tile.IsDouble()) {
    int sideCount = _tiles[index].IsSpinner ? 4 : 2;
    return connections.count < sideCount;
  }
  bool isNumberTaken = connections.count > 0 && connections.firstNumber == number;
  return connections.count < 2 && !isNumberTaken;
}

/// Returns how many pips a tile adds to the sum of the open ends. A tile with two or more connections adds none, even
/// if it is a double that can connect on all four sides.
int DominoLine::CountOpenPips(const Tile& tile, const Connections& connections) {
  if (connections.count > 1) {
    return 0;
  }
  if (connections.count == 0 || tile.IsDouble()) {
    return tile.Sum();
  }
  return tile.Sum() - connections.firstNumber;
}

int DominoLine::SumOfEndsAfterLaying(const Tile& tile, std::optional<int> neighbourIndex) const {
  if (!neighbourIndex) {
    return tile.Sum();
  }
  int number = FindMatchingNumber(tile, *neighbourIndex).value();
  Connections connections;
  connections.Add(number);

  const Tile& neighbour = _tiles[*neighbourIndex].Tile;
  Connections neighbourConnections = _connections[*neighbourIndex];
  int neighbourPipsBefore = CountOpenPips(neighbour, neighbourConnections);
  neighbourConnections.Add(number);
  int neighbourPipsAfter = CountOpenPips(neighbour, neighbourConnections);

  return _sumOfEnds - neighbourPipsBefore + neighbourPipsAfter + CountOpenPips(tile, connections);
}

void DominoLine::Lay(const Tile& tile, std::optional<int> neighbourIndex) {
  _sumOfEnds = SumOfEndsAfterLaying(tile, neighbourIndex);
  Connections connections;
  if (neighbourIndex) {
    int number = FindMatchingNumber(tile, *neighbourIndex).value();
    connections.Add(number);
    _connections[*neighbourIndex].Add(number);
  }
  auto isDouble = [](const data::DominoTableTileSchema& other) { return other.Tile.IsDouble(); };
  bool isFirstDouble = tile.IsDouble() && std::ranges::none_of(_tiles, isDouble);
  bool isSpinner = _canHaveSpinner && isFirstDouble;
  _tiles.push_back({neighbourIndex, tile, isSpinner});
  _connections.push_back(connections);
  _openNumbers = FindOpenNumbers();
}

PipNumbers DominoLine::FindOpenNumbers() const {
  PipNumbers openNumbers;
  for (int index = 0; index < std::ssize(_tiles); ++index) {
    for (int number : {_tiles[index].Tile.FirstEnd, _tiles[index].Tile.SecondEnd}) {
      if (IsOpen(index, number)) {
        openNumbers.set(number);
      }
    }
  }
  return openNumbers;
}

}  // namespace service
