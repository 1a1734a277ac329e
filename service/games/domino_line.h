#pragma once

#include <bitset>

#include "data/domino_rules.h"

namespace service {

/// A set of pip numbers. Each end of a tile has 0 to 6 pips.
using PipNumbers = std::bitset<7>;

inline PipNumbers GetPipNumbers(const data::DominoTileSchema& tile) {
  return PipNumbers().set(tile.FirstEnd).set(tile.SecondEnd);
}

/// Returns all 28 tiles, from 0|0 to 6|6.
std::vector<data::DominoTileSchema> MakeFullTileSet();

/// The line of tiles on the table. Tiles connect at equal numbers. Doubles lie across the line and connect on both
/// sides. In All Fives mode, the first double is the spinner, which also connects at its ends. For each tile, the
/// service sends only its neighbour. The client's TableLine class follows the same rules and works out the layout.
class DominoLine {
 public:
  using Tile = data::DominoTileSchema;

  explicit DominoLine(data::DominoGameMode mode) : _canHaveSpinner(data::HasSpinner(mode)) {}

  const std::vector<data::DominoTableTileSchema>& Tiles() const { return _tiles; }

  /// Returns true if the tile can be connected to the one at `index`. Without an index, checks the whole line.
  bool Fits(const Tile& tile, int index) const { return FindMatchingNumber(tile, index).has_value(); }
  bool Fits(const Tile& tile) const;

  /// Returns the numbers that the next tile can connect to.
  PipNumbers OpenNumbers() const { return _openNumbers; }

  /// Connects `tile` to its neighbour, where it must fit. The first tile has no neighbour.
  void Lay(const Tile& tile, std::optional<int> neighbourIndex);

  /// Returns the sum of the pips at the open ends. Both halves of a double count.
  int SumOfEnds() const { return _sumOfEnds; }

  /// Returns what SumOfEnds would be after this tile is laid.
  int SumOfEndsAfterLaying(const Tile& tile, std::optional<int> neighbourIndex) const;

 private:
  /// The connections of one tile to others.
  struct Connections {
    int count = 0;
    int firstNumber = 0;  // the pip number of the first connection

    void Add(int number) {
      if (count == 0) {
        firstNumber = number;
      }
      ++count;
    }
  };

  std::optional<int> FindMatchingNumber(const Tile& tile, int index) const;
  bool IsOpen(int index, int number) const;
  PipNumbers FindOpenNumbers() const;
  static int CountOpenPips(const Tile& tile, const Connections& connections);

  bool _canHaveSpinner;
  std::vector<data::DominoTableTileSchema> _tiles;
  std::vector<Connections> _connections;  // by index of the tile
  PipNumbers _openNumbers;
  int _sumOfEnds = 0;
};

}  // namespace service
