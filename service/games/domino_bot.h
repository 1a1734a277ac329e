#pragma once

#include "domino_line.h"
#include "engine/core/random.h"

namespace service {

struct DominoMove {
  data::DominoTileSchema tile;
  std::optional<int> index;  // index of the tile on the table to connect to; empty for the first tile
};

/// Chooses moves for a player, without using hidden information. Gets rid of heavy tiles and doubles, keeps ends open
/// for the remaining tiles in the hand, and tries to block the opponents, but not the partner.
class DominoBot {
 public:
  using Player = data::DominoRoomPlayerGameData;

  /// `numbersNotInHand` contains, for each seat, the pip numbers that the player is known not to have.
  DominoBot(data::DominoGameMode mode, const DominoLine& line, const std::vector<Player>& players,
            const std::vector<PipNumbers>& numbersNotInHand, int seat);

  /// Call this only if the player has a tile that fits.
  DominoMove ChooseMove(core::Random& random) const;

  /// Plays like a casual player: chooses any tile that fits but, in All Fives mode, prefers one that scores.
  DominoMove ChooseCarelessMove(core::Random& random) const;

 private:
  using Tile = data::DominoTileSchema;

  DominoMove FindBestMove(const auto& evaluate, double maxNoise, core::Random& random) const;
  std::vector<DominoMove> FindMoves() const;
  double EvaluateMove(const DominoMove& move) const;
  double EstimatePoints(const DominoLine& line, std::size_t seat) const;
  static int FindMaxPoints(const DominoLine& line, const Tile& tile);
  double EvaluateBlocking(const DominoLine& line) const;
  double EstimateBlockChance(const DominoLine& line, std::size_t seat) const;
  bool CanHave(std::size_t seat, const Tile& tile) const;

  const data::DominoGameMode _mode;
  const DominoLine& _line;
  const std::vector<Player>& _players;
  const std::vector<PipNumbers>& _numbersNotInHand;
  const int _seat;
  std::vector<Tile> _hiddenTiles;  // in the boneyard or in other hands
};

}  // namespace service
