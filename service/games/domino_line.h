#pragma once

#include "data/domino_rules.h"

namespace service {

/// The tiles on the table. One joins another where both have the same number. A double lies across the line and is
/// joined on both sides; in All Fives the first one is the spinner, which is then joined on its ends, too. Clients lay
/// out their tables by the same rules, in TableLine, so a tile and the one that it joins say all.
class DominoLine {
 public:
  using Tile = data::DominoTileSchema;

  explicit DominoLine(data::DominoGameMode mode) : _hasSpinner(data::HasSpinner(mode)) {}

  const std::vector<data::DominoTableTileSchema>& Tiles() const { return _tiles; }

  /// Whether a tile can be joined to the one at this place of the table, or anywhere.
  bool Fits(const Tile& tile, int index) const { return FindJoint(tile, index).has_value(); }
  bool Fits(const Tile& tile) const;

  /// A bit for each number to which a tile can be joined.
  int OpenNumbers() const { return _openNumbers; }

  /// The first tile is joined to none. Others must fit.
  void Lay(const Tile& tile, std::optional<int> index);

  /// The pips at the ends of the line, where a double counts with both halves: now, and once a tile lies there.
  int SumOfEnds() const { return _sumOfEnds; }
  int SumOfEndsWith(const Tile& tile, std::optional<int> index) const;

 private:
  /// How many others a tile is joined to, and the number where it was joined first.
  struct Joints {
    int count = 0;
    int first = 0;

    Joints With(int number) const { return {count + 1, count ? first : number}; }
  };

  std::optional<int> FindJoint(const Tile& tile, int index) const;
  bool IsOpen(int index, int number) const;
  static int CountPips(const Tile& tile, const Joints& joints);

  bool _hasSpinner;
  std::vector<data::DominoTableTileSchema> _tiles;
  std::vector<Joints> _joints;
  int _openNumbers = 0;
  int _sumOfEnds = 0;
};

}  // namespace service
