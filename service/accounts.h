#pragma once

#include "data/player.h"
#include "data/resources.h"
#include "database.h"

namespace service {

/// Stores players and their balances. Bots are stored like other players, but nobody can sign in as a bot.
class Accounts {
 public:
  explicit Accounts(Database& database);

  /// Called after a balance change has been committed.
  std::function<void(std::int64_t player, const data::ResourceUpdateMessage& message)> OnWalletChanged;

  std::function<bool(std::int64_t player)> IsOnline = [](std::int64_t) { return false; };

  std::int64_t Create();

  data::CurrentPlayer GetPlayer(std::int64_t id);
  data::PlayerPublic GetPublicInfo(std::int64_t id);  // throws ApiError if there is no such player
  void RequirePlayer(std::int64_t id);                // throws ApiError if there is no such player
  std::int64_t CountChips(std::int64_t id);

  /// Adds `amount`, which may be negative, to the player's chips or tickets. Throws ApiError if the balance would drop
  /// below zero.
  void AdjustBalance(std::int64_t player, data::Currency currency, std::int64_t amount, const std::string& reason);

  /// Tops up a bot's balance to at least `chips`.
  void EnsureChips(std::int64_t player, std::int64_t chips);

  /// Called by GetPublicInfo to fill in fields that other parts of the service manage, such as the league.
  std::vector<std::function<void(data::PlayerPublic& playerInfo)>> playerInfoProviders;

  static constexpr std::int64_t InitialChips = 5000;
  static constexpr std::int64_t InitialTickets = 10;
  static constexpr int RemovalDelayDays = 30;  // deleted accounts can be restored for this long

  /// Bots have ids from 1 to BotCount.
  static constexpr int BotCount = 300;
  static constexpr bool IsBot(std::int64_t player) { return player <= BotCount; }

  /// Base URL of the avatars. The database stores only their file names, because the service's port can change on each
  /// start.
  std::string picturesUrl;

 private:
  void CreateMissingBots();

  Database& _database;
};

}  // namespace service
