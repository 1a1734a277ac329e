/*
 * Moves chips between the accounts and a stakes table, and works out how a pot is divided.
 * CollectBets stores each bet in the database while a game runs, and PayOut deletes the bets and
 * credits the results. Both do so in one transaction, so chips are never in two places or in none.
 * SplitPot and CountBeatenPlayers are pure calculations on the outcomes.
 */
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

bool HasWon(Result result) { return result == Result::Win || result == Result::Finish; }  // Finish: not in first place

const char* GetStatisticsUpdate(Result result) {
  if (HasWon(result)) {
    return "update players set won = won + 1 where id = ?";
  }
  if (HasLost(result)) {
    return "update players set lost = lost + 1 where id = ?";
  }
  // Every result that is neither won nor lost ends up here, including None.
  return "update players set drawn = drawn + 1 where id = ?";
}

}  // namespace

Pots::Pots(Database& database, Accounts& accounts) : _database(database), _accounts(accounts) {
  _database.Run(R"(
    create table if not exists stakes (
      room text not null,
      player integer not null references players on delete cascade,
      amount integer not null,
      primary key (room, player)) without rowid)");
  // No game is running yet when this is constructed, so all stakes found here belong to
  // interrupted games.
  for (const auto& [room] : _database.Get<std::string>("select distinct room from stakes")) {
    Refund(room);
  }
}

void Pots::Refund(const std::string& room) {
  _database.Transaction([&] {
    // Deleting and reading in one statement means that exactly the removed rows are refunded. A
    // room without stakes is left as it is.
    for (auto [player, amount] : _database.Get<std::int64_t, std::int64_t>(
             "delete from stakes where room = ? returning player, amount", room)) {
      _accounts.AdjustBalance(player, data::Currency::Chips, amount, data::ResourcesUpdateReason::GameEnd);
    }
  });
}

void Pots::CollectBets(const std::string& room, const std::vector<std::int64_t>& players, int amount) {
  _database.Transaction([&] {
    Refund(room);  // in case the last game could not be paid out, for example because of a full disk
    for (std::int64_t player : players) {
      _accounts.AdjustBalance(player, data::Currency::Chips, -std::int64_t{amount},
                              data::ResourcesUpdateReason::GameBet);
      // The primary key allows one stake per player and room, so a player who is listed twice
      // makes the insert fail.
      _database.Run("insert into stakes values (?, ?, ?)", room, player, amount);
    }
  });
}

void Pots::PayOut(const std::string& room, const std::vector<Payout>& payouts) {
  _database.Transaction([&] {
    auto pot = _database.Find<std::int64_t>("select coalesce(sum(amount), 0) from stakes where room = ?", room);
    std::int64_t payoutSum = 0;
    for (const Payout& payout : payouts) {
      payoutSum += payout.amount;
    }
    // Checked before anything is changed, so that after a mismatch the stakes are still there to
    // be refunded.
    if (payoutSum != pot) {
      throw std::logic_error("the payouts don't add up to the pot");
    }
    _database.Run("delete from stakes where room = ?", room);
    for (const Payout& payout : payouts) {
      // Losers get no booking, but their statistics are still updated below.
      if (payout.amount) {
        _accounts.AdjustBalance(payout.player, data::Currency::Chips, payout.amount,
                                data::ResourcesUpdateReason::GameEnd);
      }
      _database.Run(GetStatisticsUpdate(payout.result), payout.player);
    }
  });
}

std::int64_t Pots::CountBets(std::int64_t player) const {
  // An aggregate query returns a row even if nothing matches, and coalesce turns its null into 0,
  // so there is a value to dereference.
  return *_database.Find<std::int64_t>("select coalesce(sum(amount), 0) from stakes where player = ?", player);
}

std::vector<std::int64_t> CountBeatenPlayers(const std::vector<Outcome>& outcomes) {
  std::vector<std::int64_t> beatenCounts;
  for (const Outcome& outcome : outcomes) {
    // Equal places don't count as behind. Places 1, 2, 2, 4 with three winners and a loser give 3,
    // 1, 1, 0.
    auto isBehind = [&](const Outcome& other) { return other.place > outcome.place; };
    beatenCounts.push_back(HasWon(outcome.type) ? std::ranges::count_if(outcomes, isBehind) : 0);
  }
  return beatenCounts;
}

std::vector<std::int64_t> SplitPot(const std::vector<Outcome>& outcomes, std::int64_t bet) {
  std::vector<std::int64_t> beatenCounts = CountBeatenPlayers(outcomes);
  std::int64_t beatenTotal = std::reduce(beatenCounts.begin(), beatenCounts.end());
  bool hasWinner = beatenTotal > 0;
  // If no winner has anybody behind, all bets go back, even those of losers. This also keeps the
  // division below from dividing by zero.
  if (!hasWinner) {
    return std::vector(outcomes.size(), bet);
  }
  std::int64_t lostBets = bet * std::ranges::count_if(outcomes, HasLost, &Outcome::type);
  std::vector<std::int64_t> shares;
  for (std::size_t i = 0; i < outcomes.size(); ++i) {
    std::int64_t ownBet = HasLost(outcomes[i].type) ? 0 : bet;
    // Multiplying first keeps the rounding loss small. With a bet of 101 and the counts 3, 1, 1,
    // 0, the lost 101 chips give winnings of 60, 20 and 20.
    std::int64_t winnings = lostBets * beatenCounts[i] / beatenTotal;
    shares.push_back(ownBet + winnings);
  }
  // The divisions round down, so the best winner also gets the chips that are left over.
  std::int64_t remainder = bet * std::ssize(outcomes) - std::reduce(shares.begin(), shares.end());
  // In that example 1 chip remains, and the first seat gets 162. Among equally good winners, the
  // lowest seat gets the rest. The shares then add up to the pot, as PayOut demands.
  auto bestWinner = std::ranges::max_element(beatenCounts) - beatenCounts.begin();
  shares[bestWinner] += remainder;
  return shares;
}

}  // namespace service
