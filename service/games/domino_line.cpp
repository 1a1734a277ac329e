#include "domino_line.h"

#include <algorithm>

namespace service {

bool DominoLine::Fits(const Tile& tile) const {
  return _tiles.empty() || (_openNumbers & (1 << tile.FirstEnd | 1 << tile.SecondEnd));
}

std::optional<int> DominoLine::FindJoint(const Tile& tile, int index) const {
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
  const Joints& joints = _joints[index];
  if (_tiles[index].Tile.IsDouble()) {
    return joints.count < (_tiles[index].IsSpinner ? 4 : 2);
  }
  return joints.count == 0 || (joints.count == 1 && joints.first != number);
}

/// What a tile adds to the sum of the ends. One between others is no end, not even the spinner with its free sides.
int DominoLine::CountPips(const Tile& tile, const Joints& joints) {
  if (joints.count > 1) {
    return 0;
  }
  return joints.count == 0 || tile.IsDouble() ? tile.Sum() : tile.Sum() - joints.first;
}

int DominoLine::SumOfEndsWith(const Tile& tile, std::optional<int> index) const {
  if (!index) {
    return tile.Sum();
  }
  int number = FindJoint(tile, *index).value();
  const Tile& other = _tiles[*index].Tile;
  const Joints& joints = _joints[*index];
  return _sumOfEnds - CountPips(other, joints) + CountPips(other, joints.With(number)) + CountPips(tile, {1, number});
}

void DominoLine::Lay(const Tile& tile, std::optional<int> index) {
  _sumOfEnds = SumOfEndsWith(tile, index);
  Joints own;
  if (index) {
    int number = FindJoint(tile, *index).value();
    _joints[*index] = _joints[*index].With(number);
    own = {1, number};
  }
  auto isDouble = [](const data::DominoTableTileSchema& other) { return other.Tile.IsDouble(); };
  bool isSpinner = _hasSpinner && tile.IsDouble() && std::ranges::none_of(_tiles, isDouble);
  _tiles.push_back({index, tile, isSpinner});
  _joints.push_back(own);

  _openNumbers = 0;
  for (int i = 0; i < std::ssize(_tiles); ++i) {
    for (int number : {_tiles[i].Tile.FirstEnd, _tiles[i].Tile.SecondEnd}) {
      _openNumbers |= IsOpen(i, number) ? 1 << number : 0;
    }
  }
}

}  // namespace service
