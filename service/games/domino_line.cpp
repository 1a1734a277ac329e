#include "domino_line.h"

#include <algorithm>

namespace service {

bool DominoLine::Fits(const Tile& tile) const {
  return _tiles.empty() || (_openNumbers & (1 << tile.FirstEnd | 1 << tile.SecondEnd));
}

std::optional<int> DominoLine::FindMatchingNumber(const Tile& tile, int index) const {
  if (index < 0 || index >= std::ssize(_tiles)) {
    return {};
  }
  const Tile& other = _tiles[index].Tile;
  for (int number : {other.FirstEnd, other.SecondEnd}) {
    if ((tile.FirstEnd == number || tile.SecondEnd == number) && IsOpen(index, number)) {
      return number;
    }
  }
  return {};
}

bool DominoLine::IsOpen(int index, int number) const {
  const Connections& connections = _connections[index];
  if (_tiles[index].Tile.IsDouble()) {
    return connections.count < (_tiles[index].IsSpinner ? 4 : 2);
  }
  return connections.count == 0 || (connections.count == 1 && connections.firstNumber != number);
}

/// Returns what a tile adds to the sum of the open ends. A tile with two connections adds nothing, not even a spinner
/// with open sides.
int DominoLine::CountPips(const Tile& tile, const Connections& connections) {
  if (connections.count > 1) {
    return 0;
  }
  return connections.count == 0 || tile.IsDouble() ? tile.Sum() : tile.Sum() - connections.firstNumber;
}

int DominoLine::SumOfEndsWith(const Tile& tile, std::optional<int> index) const {
  if (!index) {
    return tile.Sum();
  }
  int number = FindMatchingNumber(tile, *index).value();
  const Tile& other = _tiles[*index].Tile;
  const Connections& connections = _connections[*index];
  return _sumOfEnds - CountPips(other, connections) + CountPips(other, connections.With(number)) +
         CountPips(tile, {1, number});
}

void DominoLine::Lay(const Tile& tile, std::optional<int> index) {
  _sumOfEnds = SumOfEndsWith(tile, index);
  Connections newConnections;
  if (index) {
    int number = FindMatchingNumber(tile, *index).value();
    _connections[*index] = _connections[*index].With(number);
    newConnections = {1, number};
  }
  auto isDouble = [](const data::DominoTableTileSchema& other) { return other.Tile.IsDouble(); };
  bool isSpinner = _hasSpinner && tile.IsDouble() && std::ranges::none_of(_tiles, isDouble);
  _tiles.push_back({index, tile, isSpinner});
  _connections.push_back(newConnections);

  _openNumbers = 0;
  for (int i = 0; i < std::ssize(_tiles); ++i) {
    for (int number : {_tiles[i].Tile.FirstEnd, _tiles[i].Tile.SecondEnd}) {
      _openNumbers |= IsOpen(i, number) ? 1 << number : 0;
    }
  }
}

}  // namespace service
