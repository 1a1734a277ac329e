#include "domino_bot.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace service {

namespace {

// Weights for rating a move, in pips.
constexpr double DoubleBonus = 3;          // for laying a double, which fits in fewer places
constexpr double PlayableWeight = 6;       // if all remaining tiles could be laid next
constexpr double BlockWeight = 5;          // if the next player has no tile that fits
constexpr double PointWeight = 2;          // per point in All Fives
constexpr double LaterPlayerFactor = 0.5;  // applied to BlockWeight for each player after the next one

// Maximum random amount that is added to the rating of each move, so that bots don't always choose the best one.
constexpr double MaxNoise = 4;
constexpr double MaxCarelessNoise = 30;  // high enough that bots often miss points

}  // namespace

DominoBot::DominoBot(data::DominoGameMode mode, const DominoLine& line, const std::vector<Player>& players,
                     const std::vector<PipNumbers>& numbersNotInHand, int seat)
    : _mode(mode), _line(line), _players(players), _numbersNotInHand(numbersNotInHand), _seat(seat) {
  const std::vector<Tile>& hand = *players[seat].Hand;
  for (const Tile& tile : MakeFullTileSet()) {
    bool isInHand = std::ranges::find(hand, tile) != hand.end();
    bool isOnTable = std::ranges::find(line.Tiles(), tile, &data::DominoTableTileSchema::Tile) != line.Tiles().end();
    if (!isInHand && !isOnTable) {
      _hiddenTiles.push_back(tile);
    }
  }
}

DominoMove DominoBot::ChooseMove(core::Random& random) const {
  return FindBestMove([this](const DominoMove& move) { return EvaluateMove(move); }, MaxNoise, random);
}

DominoMove DominoBot::ChooseCarelessMove(core::Random& random) const {
  auto countPoints = [this](const DominoMove& move) {
    if (_mode != data::DominoGameMode::AllFives) {
      return 0;
    }
    return data::ScoreOpenEnds(_line.SumOfEndsAfterLaying(move.tile, move.index));
  };
  return FindBestMove(countPoints, MaxCarelessNoise, random);
}

DominoMove DominoBot::FindBestMove(const auto& evaluate, double maxNoise, core::Random& random) const {
  DominoMove best;
  double bestScore = -INFINITY;
  for (const DominoMove& move : FindMoves()) {
    double score = evaluate(move) + random.Number(0, static_cast<float>(maxNoise));
    if (score > bestScore) {
      bestScore = score;
      best = move;
    }
  }
  return best;
}

std::vector<DominoMove> DominoBot::FindMoves() const {
  std::vector<DominoMove> moves;
  for (const Tile& tile : *_players[_seat].Hand) {
    if (_line.Tiles().empty() && tile.CanBeLeadTile.value_or(false)) {
      moves.push_back({.tile = tile});
    }
    for (int index = 0; index < std::ssize(_line.Tiles()); ++index) {
      if (_line.Fits(tile, index)) {
        moves.push_back({.tile = tile, .index = index});
      }
    }
  }
  return moves;
}

double DominoBot::EvaluateMove(const DominoMove& move) const {
  DominoLine line = _line;
  line.Lay(move.tile, move.index);
  double score = move.tile.Sum() + (move.tile.IsDouble() ? DoubleBonus : 0);
  if (_mode == data::DominoGameMode::AllFives) {
    std::size_t nextSeat = (_seat + 1) % _players.size();
    score += PointWeight * (data::ScoreOpenEnds(line.SumOfEnds()) - EstimatePoints(line, nextSeat));
  }
  const std::vector<Tile>& hand = *_players[_seat].Hand;
  auto isPlayable = [&](const Tile& tile) { return tile != move.tile && line.Fits(tile); };
  auto playableCount = static_cast<double>(std::ranges::count_if(hand, isPlayable));
  auto remainingCount = static_cast<double>(hand.size() - 1);
  score += PlayableWeight * playableCount / std::max(remainingCount, 1.0);
  return score + EvaluateBlocking(line);
}

bool DominoBot::CanHave(std::size_t seat, const Tile& tile) const {
  return (GetPipNumbers(tile) & _numbersNotInHand[seat]).none();
}

/// Estimates how many points a player will score with their next tile in All Fives mode.
double DominoBot::EstimatePoints(const DominoLine& line, std::size_t seat) const {
  std::vector<int> pointsByTile;  // for each tile that the player may have
  for (const Tile& tile : _hiddenTiles) {
    if (CanHave(seat, tile)) {
      pointsByTile.push_back(FindMaxPoints(line, tile));
    }
  }
  std::ranges::sort(pointsByTile, std::greater());
  double possibleCount = std::max(static_cast<double>(pointsByTile.size()), 1.0);
  double chanceToHaveTile = std::min(1.0, _players[seat].HandSize / possibleCount);
  double chanceToHaveNoBetterTile = 1;
  double expectedPoints = 0;
  for (int points : pointsByTile) {
    expectedPoints += chanceToHaveNoBetterTile * chanceToHaveTile * points;
    chanceToHaveNoBetterTile *= 1 - chanceToHaveTile;
  }
  return expectedPoints;
}

/// Returns the points for laying the tile in the best place, or 0 if it doesn't fit.
int DominoBot::FindMaxPoints(const DominoLine& line, const Tile& tile) {
  int maxPoints = 0;
  for (int index = 0; index < std::ssize(line.Tiles()); ++index) {
    if (line.Fits(tile, index)) {
      maxPoints = std::max(maxPoints, data::ScoreOpenEnds(line.SumOfEndsAfterLaying(tile, index)));
    }
  }
  return maxPoints;
}

/// Rates how well a line blocks the opponents without blocking the partner. Players whose turn comes sooner count more.
double DominoBot::EvaluateBlocking(const DominoLine& line) const {
  double score = 0;
  double weight = BlockWeight;
  for (std::size_t i = 1; i < _players.size(); ++i) {
    std::size_t seat = (_seat + i) % _players.size();
    bool isPartner = _players[seat].TeamNumber == _players[_seat].TeamNumber;
    double blockScore = weight * EstimateBlockChance(line, seat);
    score += isPartner ? -blockScore : blockScore;
    weight *= LaterPlayerFactor;
  }
  return score;
}

/// Estimates how likely it is that a player has no tile that fits.
double DominoBot::EstimateBlockChance(const DominoLine& line, std::size_t seat) const {
  double possibleCount = 0;
  double fittingCount = 0;
  for (const Tile& tile : _hiddenTiles) {
    if (CanHave(seat, tile)) {
      ++possibleCount;
      fittingCount += line.Fits(tile) ? 1 : 0;
    }
  }
  if (possibleCount == 0) {
    return 1;
  }
  double chanceThatTileFits = fittingCount / possibleCount;
  return std::pow(1 - chanceThatTileFits, _players[seat].HandSize);
}

}  // namespace service
