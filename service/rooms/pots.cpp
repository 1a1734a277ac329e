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

const char* GetCounterUpdate(Result result) {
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
  _database.Transaction([this] {
    for (auto [player, amount] : _database.Get<std::int64_t, std::int64_t>("select player, amount from stakes")) {
      _accounts.AdjustBalance(player, data::Currency::Chips, amount, data::ResourcesUpdateReason::GameEnd);
    }
    _database.Run("delete from stakes");
  });
}

void Pots::CollectBets(const std::string& room, const std::vector<std::int64_t>& players, int amount) {
  _database.Transaction([&] {
    for (std::int64_t player : players) {
      _accounts.AdjustBalance(player, data::Currency::Chips, -std::int64_t{amount},
                              data::ResourcesUpdateReason::GameBet);
      _database.Run("insert into stakes values (?, ?, ?)", room, player, amount);
    }
  });
}

void Pots::PayOut(const std::string& room, const std::vector<Payout>& payouts) {
  _database.Transaction([&] {
    auto potTotal = _database.Find<std::int64_t>("select coalesce(sum(amount), 0) from stakes where room = ?", room);
    if (potTotal != std::accumulate(payouts.begin(), payouts.end(), std::int64_t{0},
                                    [](std::int64_t sum, const Payout& payout) { return sum + payout.amount; })) {
      throw std::logic_error("the payouts don't add up to the pot");
    }
    _database.Run("delete from stakes where room = ?", room);
    for (const Payout& payout : payouts) {
      if (payout.amount) {
        _accounts.AdjustBalance(payout.player, data::Currency::Chips, payout.amount,
                                data::ResourcesUpdateReason::GameEnd);
      }
      _database.Run(GetCounterUpdate(payout.result), payout.player);
    }
  });
}

std::vector<std::int64_t> SplitPot(const std::vector<Outcome>& outcomes, std::int64_t bet) {
  std::vector<std::int64_t> weights;
  std::int64_t lostBets = 0;
  for (const Outcome& outcome : outcomes) {
    lostBets += HasLost(outcome.type) ? bet : 0;
    auto isBehind = [&](const Outcome& other) { return other.place > outcome.place; };
    weights.push_back(HasWon(outcome.type) ? std::ranges::count_if(outcomes, isBehind) : 0);
  }
  std::int64_t total = std::reduce(weights.begin(), weights.end());
  if (!total) {  // nobody has won
    return std::vector(outcomes.size(), bet);
  }
  std::vector<std::int64_t> shares;
  for (std::size_t i = 0; i < outcomes.size(); ++i) {
    shares.push_back((HasLost(outcomes[i].type) ? 0 : bet) + lostBets * weights[i] / total);
  }
  std::int64_t remainder = bet * std::ssize(outcomes) - std::reduce(shares.begin(), shares.end());
  shares[std::ranges::max_element(weights) - weights.begin()] += remainder;
  return shares;
}

}  // namespace service
