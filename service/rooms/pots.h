#pragma once

#include "service/accounts.h"
#include "service/games/match.h"

namespace service {

/// Holds what players have put in for games that go on. What is held when the service ends, however that comes, goes
/// back to the players at its next start.
class Pots {
 public:
  Pots(Database& database, Accounts& accounts);

  /// Takes the same from each player, or refuses and takes nothing.
  void Take(const std::string& room, const std::vector<std::int64_t>& players, int amount);

  /// Gives out all that is held for a room, and counts the game in the statistics of its players.
  struct Part {
    std::int64_t player = 0;
    std::int64_t amount = 0;
    data::PlayerGameResultType result = data::PlayerGameResultType::None;
  };
  void PayOut(const std::string& room, const std::vector<Part>& parts);

 private:
  Database& _database;
  Accounts& _accounts;
};

/// What each seat gets of the stakes, its own among them. Who has lost gets nothing. The others get their stakes back,
/// and those who have won share what was lost: the more players are behind them, the more.
std::vector<std::int64_t> Share(const std::vector<Outcome>& outcomes, std::int64_t stake);

}  // namespace service
