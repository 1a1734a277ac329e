#include "domino_bot.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "domino_scores.h"

namespace service {

namespace {

// Weights for rating a move, in pips.
constexpr double DoubleBonus = 3;     // for laying a double, which fits in fewer places
constexpr double PlayableWeight = 6;  // if all remaining tiles could be laid next
constexpr double BlockWeight = 5;     // if the next player has no tile that fits
constexpr double PointWeight = 2;     // per point in All Fives
constexpr double MoveNoise = 4;
constexpr double CasualNoise = 30;  // high enough to overlook many points

int NumberMask(const data::DominoTileSchema& tile) { return 1 << tile.FirstEnd | 1 << tile.SecondEnd; }

}  // namespace

DominoBot::DominoBot(data::DominoGameMode mode, const DominoLine& line, const std::vector<Player>& players,
                     const std::vector<int>& missingNumbers, int seat)
    : _mode(mode), _line(line), _players(players), _missingNumbers(missingNumbers), _seat(seat) {
  const std::vector<Tile>& hand = *players[seat].Hand;
  for (int first = 0; first <= 6; ++first) {
    for (int second = first; second <= 6; ++second) {
      Tile tile{.FirstEnd = first, .SecondEnd = second};
      if (std::ranges::find(hand, tile) == hand.end() &&
          std::ranges::find(line.Tiles(), tile, &data::DominoTableTileSchema::Tile) == line.Tiles().end()) {
        _hiddenTiles.push_back(tile);
      }
    }
  }
}

DominoMove DominoBot::ChooseMove(core::Random& random) const {
  return FindBest([this](const DominoMove& move) { return EvaluateMove(move); }, MoveNoise, random);
}

DominoMove DominoBot::ChooseCasualMove(core::Random& random) const {
  auto countPoints = [this](const DominoMove& move) {
    return _mode == data::DominoGameMode::AllFives ? data::ScoreOpenEnds(_line.SumOfEndsWith(move.tile, move.index))
                                                   : 0;
  };
  return FindBest(countPoints, CasualNoise, random);
}

DominoMove DominoBot::FindBest(const auto& evaluate, double noise, core::Random& random) const {
  DominoMove best;
  double bestScore = -INFINITY;
  for (const DominoMove& move : FindMoves()) {
    double score = evaluate(move) + random.Number(0, static_cast<float>(noise));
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
      moves.push_back({tile, {}});
    }
    for (int index = 0; index < std::ssize(_line.Tiles()); ++index) {
      if (_line.Fits(tile, index)) {
        moves.push_back({tile, index});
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
    score +=
        PointWeight * (data::ScoreOpenEnds(line.SumOfEnds()) - EstimatePoints(line, (_seat + 1) % _players.size()));
  }
  const std::vector<Tile>& hand = *_players[_seat].Hand;
  auto remainingCount = static_cast<double>(hand.size() - 1);
  auto fittingCount =
      std::ranges::count_if(hand, [&](const Tile& tile) { return !(tile == move.tile) && line.Fits(tile); });
  return score + PlayableWeight * static_cast<double>(fittingCount) / std::max(remainingCount, 1.0) +
         EvaluateBlocking(line);
}

/// Estimates how many points a player will score with the next tile in All Fives.
double DominoBot::EstimatePoints(const DominoLine& line, std::size_t seat) const {
  std::vector<int> points;  // for each tile that the player may have
  for (const Tile& tile : _hiddenTiles) {
    if (NumberMask(tile) & _missingNumbers[seat]) {
      continue;
    }
    int& maxPoints = points.emplace_back();
    for (int index = 0; index < std::ssize(line.Tiles()); ++index) {
      if (line.Fits(tile, index)) {
        maxPoints = std::max(maxPoints, data::ScoreOpenEnds(line.SumOfEndsWith(tile, index)));
      }
    }
  }
  std::ranges::sort(points, std::greater());
  double chance = std::min(1.0, _players[seat].HandSize / std::max(static_cast<double>(points.size()), 1.0));
  double expectedPoints = 0;
  double remainingChance = 1;  // chance that the player has none of the better tiles
  for (int maxPoints : points) {
    expectedPoints += remainingChance * chance * maxPoints;
    remainingChance *= 1 - chance;
  }
  return expectedPoints;
}

/// Rates how likely it is that the other players have no tile that fits. Those who play sooner count more.
double DominoBot::EvaluateBlocking(const DominoLine& line) const {
  double score = 0;
  double weight = BlockWeight;
  for (std::size_t i = 1; i < _players.size(); ++i, weight /= 2) {
    std::size_t seat = (_seat + i) % _players.size();
    double possibleCount = 0;
    double fittingCount = 0;
    for (const Tile& tile : _hiddenTiles) {
      if (!(NumberMask(tile) & _missingNumbers[seat])) {
        ++possibleCount;
        fittingCount += line.Fits(tile) ? 1 : 0;
      }
    }
    double chance =
        possibleCount ? std::pow(1 - fittingCount / possibleCount, _players[seat].HandSize) : 1;  // that no tile fits
    score += _players[seat].TeamNumber == _players[_seat].TeamNumber ? -weight * chance : weight * chance;
  }
  return score;
}

}  // namespace service
