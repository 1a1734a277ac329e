#pragma once

#include "service/accounts.h"
#include "service/games/match.h"

namespace service {

/// Holds the bets of running games. If the service stops or crashes, they are refunded on the next start.
class Pots {
 public:
  Pots(Database& database, Accounts& accounts);

  /// Takes the same amount from each player. Throws ApiError and takes nothing if one of them can't pay.
  void CollectBets(const std::string& room, const std::vector<std::int64_t>& players, int amount);

  struct Payout {
    std::int64_t player = 0;
    std::int64_t amount = 0;
    data::PlayerGameResultType result = data::PlayerGameResultType::None;
  };

  /// Pays out the bets of a room, and records the game in the players' statistics.
  void PayOut(const std::string& room, const std::vector<Payout>& payouts);

  /// Returns the sum of the player's bets in running games.
  std::int64_t CountBets(std::int64_t player) const;

 private:
  /// Refunds the bets of a game that was interrupted.
  void Refund(const std::string& room);

  Database& _database;
  Accounts& _accounts;
};

/// Returns the number of players who finished behind each winner, by seat. It is 0 for everybody else.
std::vector<std::int64_t> CountBeatenPlayers(const std::vector<Outcome>& outcomes);

/// Returns the payout for each seat, including the player's own bet. Losers get nothing, and all others get their bet
/// back. The winners share the losers' bets in proportion to the number of players who finished behind them.
std::vector<std::int64_t> SplitPot(const std::vector<Outcome>& outcomes, std::int64_t bet);

}  // namespace service
