#include "domino_opponent.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "domino_scores.h"

namespace service {

namespace {

// What things are worth, in pips.
constexpr double Double = 3;    // to be rid of a tile that fits in few places
constexpr double Fitting = 6;   // that all own tiles could be laid next
constexpr double Blocking = 5;  // that the next player can't lay any
constexpr double Fives = 2;     // a point of All Fives, which is sure
constexpr double Whim = 4;
constexpr double CasualWhim = 30;  // so that points are often overlooked

int NumbersOf(const data::DominoTileSchema& tile) { return 1 << tile.FirstEnd | 1 << tile.SecondEnd; }

}  // namespace

DominoOpponent::DominoOpponent(data::DominoGameMode mode, const DominoLine& line, const std::vector<Player>& players,
                               const std::vector<int>& missing, int seat)
    : _mode(mode), _line(line), _players(players), _missing(missing), _seat(seat) {
  const std::vector<Tile>& own = *players[seat].Hand;
  for (int first = 0; first <= 6; ++first) {
    for (int second = first; second <= 6; ++second) {
      Tile tile{.FirstEnd = first, .SecondEnd = second};
      if (std::ranges::find(own, tile) == own.end() &&
          std::ranges::find(line.Tiles(), tile, &data::DominoTableTileSchema::Tile) == line.Tiles().end()) {
        _hidden.push_back(tile);
      }
    }
  }
}

DominoMove DominoOpponent::Choose(core::Random& random) const {
  return FindBest([this](const DominoMove& move) { return Judge(move); }, Whim, random);
}

DominoMove DominoOpponent::ChooseCasually(core::Random& random) const {
  auto countPoints = [this](const DominoMove& move) {
    return _mode == data::DominoGameMode::AllFives ? data::CountFives(_line.SumOfEndsWith(move.tile, move.index)) : 0;
  };
  return FindBest(countPoints, CasualWhim, random);
}

DominoMove DominoOpponent::FindBest(const auto& judge, double whim, core::Random& random) const {
  DominoMove best;
  double most = -INFINITY;
  for (const DominoMove& move : FindMoves()) {
    double worth = judge(move) + random.Number(0, static_cast<float>(whim));
    if (worth > most) {
      most = worth;
      best = move;
    }
  }
  return best;
}

std::vector<DominoMove> DominoOpponent::FindMoves() const {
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

double DominoOpponent::Judge(const DominoMove& move) const {
  DominoLine line = _line;
  line.Lay(move.tile, move.index);
  double worth = move.tile.Sum() + (move.tile.IsDouble() ? Double : 0);
  if (_mode == data::DominoGameMode::AllFives) {
    worth += Fives * (data::CountFives(line.SumOfEnds()) - ExpectPoints(line, (_seat + 1) % _players.size()));
  }
  const std::vector<Tile>& own = *_players[_seat].Hand;
  auto left = static_cast<double>(own.size() - 1);
  auto fitting = std::ranges::count_if(own, [&](const Tile& tile) { return !(tile == move.tile) && line.Fits(tile); });
  return worth + Fitting * static_cast<double>(fitting) / std::max(left, 1.0) + JudgeOthers(line);
}

/// What a player will probably make of a line in All Fives.
double DominoOpponent::ExpectPoints(const DominoLine& line, std::size_t seat) const {
  std::vector<int> points;  // with each tile that he can have
  for (const Tile& tile : _hidden) {
    if (NumbersOf(tile) & _missing[seat]) {
      continue;
    }
    int& most = points.emplace_back();
    for (int index = 0; index < std::ssize(line.Tiles()); ++index) {
      if (line.Fits(tile, index)) {
        most = std::max(most, data::CountFives(line.SumOfEndsWith(tile, index)));
      }
    }
  }
  std::ranges::sort(points, std::greater());
  double chance = std::min(1.0, _players[seat].HandSize / std::max(static_cast<double>(points.size()), 1.0));
  double expected = 0;
  double left = 1;  // the chance that he has none of the better ones
  for (int most : points) {
    expected += left * chance * most;
    left *= 1 - chance;
  }
  return expected;
}

/// The sooner a player's turn comes, the more it matters.
double DominoOpponent::JudgeOthers(const DominoLine& line) const {
  double worth = 0;
  double weight = Blocking;
  for (std::size_t i = 1; i < _players.size(); ++i, weight /= 2) {
    std::size_t seat = (_seat + i) % _players.size();
    double possible = 0;
    double fitting = 0;
    for (const Tile& tile : _hidden) {
      if (!(NumbersOf(tile) & _missing[seat])) {
        ++possible;
        fitting += line.Fits(tile) ? 1 : 0;
      }
    }
    double chance = possible ? std::pow(1 - fitting / possible, _players[seat].HandSize) : 1;  // that he can't lay any
    worth += _players[seat].TeamNumber == _players[_seat].TeamNumber ? -weight * chance : weight * chance;
  }
  return worth;
}

}  // namespace service
