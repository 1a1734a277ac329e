#pragma once

#include "domino_line.h"
#include "engine/core/random.h"

namespace service {

struct DominoMove {
  data::DominoTileSchema tile;
  std::optional<int> index;  // of the tile on the table that it joins; none for the first
};

/// Finds a tile to lay for a player, by what he sees and has noticed. He gets rid of heavy tiles and doubles, keeps
/// numbers for himself, and leaves others nothing to lay, but his partner something.
class DominoOpponent {
 public:
  using Player = data::DominoRoomPlayerGameData;

  /// With the numbers, a bit each, that the players are known not to have.
  DominoOpponent(data::DominoGameMode mode, const DominoLine& line, const std::vector<Player>& players,
                 const std::vector<int>& missing, int seat);

  /// There must be one that can be laid.
  DominoMove Choose(core::Random& random) const;

  /// Chooses as many do: any tile that fits, in All Fives rather one that brings points.
  DominoMove ChooseCasually(core::Random& random) const;

 private:
  using Tile = data::DominoTileSchema;

  DominoMove FindBest(const auto& judge, double whim, core::Random& random) const;
  std::vector<DominoMove> FindMoves() const;
  double Judge(const DominoMove& move) const;
  double ExpectPoints(const DominoLine& line, std::size_t seat) const;
  double JudgeOthers(const DominoLine& line) const;

  const data::DominoGameMode _mode;
  const DominoLine& _line;
  const std::vector<Player>& _players;
  const std::vector<int>& _missing;
  const int _seat;
  std::vector<Tile> _hidden;  // from him
};

}  // namespace service
