#include "pots.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

namespace service {

namespace {

using Result = data::PlayerGameResultType;

bool HasLost(Result result) {
  return result == Result::Lose || result == Result::Surrender || result == Result::Timeout;
}

bool HasWon(Result result) { return result == Result::Win || result == Result::Finish; }

const char* CounterOf(Result result) {
  if (HasWon(result)) {
    return "update players set won = won + 1 where id = ?";
  }
  return HasLost(result) ? "update players set lost = lost + 1 where id = ?"
                         : "update players set drawn = drawn + 1 where id = ?";
}

}  // namespace

Pots::Pots(Database& database, Accounts& accounts) : _database(database), _accounts(accounts) {
  _database.Run(R"(
    create table if not exists stakes (
      room text not null,
      player integer not null references players on delete cascade,
      amount integer not null,
      primary key (room, player)) without rowid)");
  _database.AtOnce([this] {
    for (auto [player, amount] : _database.Get<std::int64_t, std::int64_t>("select player, amount from stakes")) {
      _accounts.Pay(player, data::Currency::Chips, amount, data::ResourcesUpdateReason::GameEnd);
    }
    _database.Run("delete from stakes");
  });
}

void Pots::Take(const std::string& room, const std::vector<std::int64_t>& players, int amount) {
  _database.AtOnce([&] {
    for (std::int64_t player : players) {
      _accounts.Pay(player, data::Currency::Chips, -std::int64_t{amount}, data::ResourcesUpdateReason::GameBet);
      _database.Run("insert into stakes values (?, ?, ?)", room, player, amount);
    }
  });
}

void Pots::PayOut(const std::string& room, const std::vector<Part>& parts) {
  _database.AtOnce([&] {
    auto held = _database.Find<std::int64_t>("select coalesce(sum(amount), 0) from stakes where room = ?", room);
    if (held != std::accumulate(parts.begin(), parts.end(), std::int64_t{0},
                                [](std::int64_t sum, const Part& part) { return sum + part.amount; })) {
      throw std::logic_error("the parts are not what was put in");
    }
    _database.Run("delete from stakes where room = ?", room);
    for (const Part& part : parts) {
      if (part.amount) {
        _accounts.Pay(part.player, data::Currency::Chips, part.amount, data::ResourcesUpdateReason::GameEnd);
      }
      _database.Run(CounterOf(part.result), part.player);
    }
  });
}

std::vector<std::int64_t> Share(const std::vector<Outcome>& outcomes, std::int64_t stake) {
  std::vector<std::int64_t> weights;
  std::int64_t lost = 0;
  for (const Outcome& outcome : outcomes) {
    lost += HasLost(outcome.type) ? stake : 0;
    auto isBehind = [&](const Outcome& other) { return other.place > outcome.place; };
    weights.push_back(HasWon(outcome.type) ? std::ranges::count_if(outcomes, isBehind) : 0);
  }
  std::int64_t total = std::reduce(weights.begin(), weights.end());
  if (!total) {  // nobody has won
    return std::vector(outcomes.size(), stake);
  }
  std::vector<std::int64_t> shares;
  for (std::size_t i = 0; i < outcomes.size(); ++i) {
    shares.push_back((HasLost(outcomes[i].type) ? 0 : stake) + lost * weights[i] / total);
  }
  std::int64_t rest = stake * std::ssize(outcomes) - std::reduce(shares.begin(), shares.end());
  shares[std::ranges::max_element(weights) - weights.begin()] += rest;
  return shares;
}

}  // namespace service
