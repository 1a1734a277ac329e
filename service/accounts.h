#pragma once

#include "data/player.h"
#include "data/resources.h"
#include "database.h"

namespace service {

/// The players and what they own. Those who are made up are players like all others, but nobody can sign in as one.
class Accounts {
 public:
  explicit Accounts(Database& database);

  /// Tells players of their new balances.
  std::function<void(std::int64_t player, const data::ResourceUpdateMessage& message)> WalletChanged;

  /// Tells whether a player is there.
  std::function<bool(std::int64_t player)> IsOnline = [](std::int64_t) { return false; };

  std::int64_t Create();

  data::CurrentPlayer GetPlayer(std::int64_t id);
  data::PlayerPublic GetCard(std::int64_t id);  // refuses if there is no such player
  std::int64_t CountChips(std::int64_t id);

  /// Gives an amount, or takes one that is negative. Refuses to take more than the player has.
  void Pay(std::int64_t player, data::Currency currency, std::int64_t amount, const std::string& reason);

  /// Lets somebody who is made up buy the chips that are missing.
  void LetHave(std::int64_t player, std::int64_t chips);

  /// What others know of players, and what everybody sees of them.
  std::vector<std::function<void(data::PlayerPublic& card)>> details;

  static constexpr std::int64_t FirstChips = 5000;  // of a new player
  static constexpr std::int64_t FirstTickets = 10;
  static constexpr int RemovalDelayDays = 30;  // in which a deleted account can be restored

  /// The ids of those who are made up go from 1 to this.
  static constexpr int MadeUpPlayers = 300;
  static constexpr bool IsMadeUp(std::int64_t player) { return player <= MadeUpPlayers; }

  /// Where the pictures are now. Of an address only the end is kept.
  std::string pictures;

 private:
  void MakeUpPlayers();

  Database& _database;
};

}  // namespace service
