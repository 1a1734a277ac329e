#pragma once

#include "data/domino_rules.h"

namespace service {

/// The line of tiles on the table. Tiles connect at equal numbers. Doubles lie across the line and connect on both
/// sides. In All Fives, the first double is the spinner, which also connects at its ends. The service only sends which
/// tile each one is connected to, because the client's TableLine follows the same rules.
class DominoLine {
 public:
  using Tile = data::DominoTileSchema;

  explicit DominoLine(data::DominoGameMode mode) : _hasSpinner(data::HasSpinner(mode)) {}

  const std::vector<data::DominoTableTileSchema>& Tiles() const { return _tiles; }

  /// Returns true if the tile can be connected to the one at `index`. Without an index, checks the whole line.
  bool Fits(const Tile& tile, int index) const { return FindMatchingNumber(tile, index).has_value(); }
  bool Fits(const Tile& tile) const;

  /// Bit mask of the numbers that tiles can connect to.
  int OpenNumbers() const { return _openNumbers; }

  /// Connects `tile` to the one at `index`, which it has to fit. The first tile needs no index.
  void Lay(const Tile& tile, std::optional<int> index);

  /// Sum of the pips at the open ends. Doubles count with both halves.
  int SumOfEnds() const { return _sumOfEnds; }
  /// The same sum, as it would be after laying `tile`.
  int SumOfEndsWith(const Tile& tile, std::optional<int> index) const;

 private:
  /// How many connections a tile has, and the number at the first one.
  struct Connections {
    int count = 0;
    int firstNumber = 0;

    Connections With(int number) const { return {count + 1, count ? firstNumber : number}; }
  };

  std::optional<int> FindMatchingNumber(const Tile& tile, int index) const;
  bool IsOpen(int index, int number) const;
  static int CountPips(const Tile& tile, const Connections& connections);

  bool _hasSpinner;
  std::vector<data::DominoTableTileSchema> _tiles;
  std::vector<Connections> _connections;
  int _openNumbers = 0;
  int _sumOfEnds = 0;
};

}  // namespace service
