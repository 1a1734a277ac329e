#pragma once

#include "domino_line.h"
#include "engine/core/random.h"

namespace service {

struct DominoMove {
  data::DominoTileSchema tile;
  std::optional<int> index;  // index of the tile on the table to connect to; empty for the first tile
};

/// Chooses moves for a player, using only what that player can know. Gets rid of heavy tiles and doubles, leaves open
/// ends for the rest of the hand, and tries to block opponents, but not the partner.
class DominoBot {
 public:
  using Player = data::DominoRoomPlayerGameData;

  /// `numbersNotInHand` has the numbers that each player is known not to have, by seat.
  DominoBot(data::DominoGameMode mode, const DominoLine& line, const std::vector<Player>& players,
            const std::vector<PipNumbers>& numbersNotInHand, int seat);

  /// Requires a hand with at least one tile that fits.
  DominoMove ChooseMove(core::Random& random) const;

  /// Plays like a casual player: any tile that fits, and in All Fives preferably one that scores.
  DominoMove ChooseCasualMove(core::Random& random) const;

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
