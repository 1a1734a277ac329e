/*
 * Keeps players and their chips and tickets in one SQL table, which bots share with people. The
 * constructor creates the table before it adds the bots, whose ids lie far below those of people.
 * Once a player exists, balances change through AdjustBalance, which EnsureChips uses too, and
 * which reports the new balance after the commit. GetPlayer builds on GetPublicInfo, whose result
 * the registered providers complete.
 */
#include "accounts.h"

#include "api_error.h"
#include "engine/core/random.h"
#include "pictures.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

constexpr const char* Names[] = {"Anna",   "Max",    "Marina", "Oleg",  "Victor",  "Sofia",   "Elena", "Boris", "Nina",
                                 "Artur",  "Lara",   "Felix",  "Clara", "Leo",     "Captain", "Joker", "Аня",   "Макс",
                                 "Марина", "Олег",   "Виктор", "Соня",  "Лена",    "Борис",   "Катя",  "Павел", "Юля",
                                 "Рома",   "Наташа", "Сергей", "Ольга", "Алексей", "Светлана"};

}  // namespace

Accounts::Accounts(Database& database) : _database(database) {
  // A table that exists is left as it is, so a column added here doesn't reach an old database.
  // The checks on chips and tickets back up the condition in AdjustBalance.
  _database.Run(R"(
    create table if not exists players (
      id integer primary key autoincrement,
      name text not null default '',
      avatar text not null default '',
      hat text not null default '',
      status text not null default '',
      chips integer not null default 0 check (chips >= 0),
      tickets integer not null default 0 check (tickets >= 0),
      won integer not null default 0,
      lost integer not null default 0,
      drawn integer not null default 0,
      deleted integer /* when the player deleted the account */,
      banned_until integer,
      ban_reason text not null default '',
      is_made_up integer not null default 0 /* true for bots */))");
  _database.Transaction([this] { CreateMissingBots(); });
}

/// Creates all bots in a new database, and those that an old one lacks because BotCount has been raised.
void Accounts::CreateMissingBots() {
  core::Random random;
  // Bots are numbered without gaps, so the highest id tells where to go on: after 200 come 201 to
  // 300.
  int lastBot = _database.Find<int>("select max(id) from players where is_made_up").value_or(0);
  for (int id = lastBot + 1; id <= BotCount; ++id) {
    std::string name = Names[random.Integer(0, std::size(Names))];
    int games = random.Integer(10, 2000);
    // Rounded down: 45 percent of 15 games is 675 / 100 = 6 wins, and the other 9 count as lost.
    int wins = games * random.Integer(30, 60) / 100;
    bool hasNumber = random.Integer(0, 2) == 1;
    if (hasNumber) {
      name += std::to_string(random.Integer(1, 100));
    }
    std::string avatar = DefaultAvatars::NameOf(id);
    int chips = random.Integer(1, 5000) * 100;
    _database.Run(
        "insert into players (id, name, avatar, chips, tickets, won, lost, is_made_up) "
        "values (?, ?, ?, ?, ?, ?, ?, 1)",
        id, name, avatar, chips, InitialTickets, wins, games - wins);
  }
  constexpr int FirstHumanId = 100'001;
  // SQLite gives the next player seq + 1, so the first person gets 100001, and BotCount can grow
  // below that. The max keeps a higher seq, or ids would be given twice. The row for players
  // appears with the first insert, so this must follow the bots.
  _database.Run("update sqlite_sequence set seq = max(seq, ?) where name = 'players'", FirstHumanId - 1);
}

std::int64_t Accounts::Create() {
  _database.Run("insert into players (chips, tickets) values (?, ?)", InitialChips, InitialTickets);
  std::int64_t id = _database.LastId();
  // The name contains the id, which is known only after the insert, as in "Player100001".
  _database.Run("update players set name = ? where id = ?", "Player" + std::to_string(id), id);
  return id;
}

data::CurrentPlayer Accounts::GetPlayer(std::int64_t id) {
  data::PlayerPublic playerInfo = GetPublicInfo(id);
  // GetPublicInfo has thrown by now if there is no such player, so front() has a row to return.
  auto [chips, tickets] =
      _database.Get<std::int64_t, std::int64_t>("select chips, tickets from players where id = ?", id).front();
  return {.Id = id,
          .Name = playerInfo.Name,
          .Avatar = playerInfo.AvatarUrl,
          .Chips = chips,
          .Tickets = tickets,
          .HatId = playerInfo.HatId,
          .CompletedTutorialSteps = {},  // GET /auth/player adds them
          .DebugPanelEnabled = false};
}

data::PlayerPublic Accounts::GetPublicInfo(std::int64_t id) {
  auto found = _database.Get<std::string, std::string, std::string, std::string>(
      "select name, avatar, hat, status from players where id = ?", id);
  if (found.empty()) {
    throw ApiError(Keys::PlayerDoesNotExist);
  }
  auto& [name, avatar, hat, status] = found.front();
  data::PlayerPublic playerInfo;
  playerInfo.Id = id;
  playerInfo.Name = name;
  playerInfo.AvatarUrl = avatar.empty() ? "" : picturesUrl + avatar;
  playerInfo.HatId = hat;
  playerInfo.ProfileStatusId = status;
  playerInfo.IsOnline = IsOnline(id);
  // These run last, in the order of the list, and can overwrite what is set above.
  for (const auto& addInfo : playerInfoProviders) {
    addInfo(playerInfo);
  }
  return playerInfo;
}

void Accounts::RequirePlayer(std::int64_t id) {
  if (!_database.Find<int>("select 1 from players where id = ?", id)) {
    throw ApiError(Keys::PlayerDoesNotExist);
  }
}

std::int64_t Accounts::CountChips(std::int64_t id) {
  // An unknown player counts as one without chips, where RequirePlayer would throw.
  return _database.Find<std::int64_t>("select chips from players where id = ?", id).value_or(0);
}

void Accounts::EnsureChips(std::int64_t player, std::int64_t chips) {
  // With 300 chips and a target of 1000 this adds 700. A richer player loses nothing, because the
  // difference is negative.
  std::int64_t missingChips = chips - CountChips(player);
  if (missingChips > 0) {
    // The reason doesn't matter, because bots have no client that shows it.
    AdjustBalance(player, data::Currency::Chips, missingChips, data::ResourcesUpdateReason::ShopPurchase);
  }
}

void Accounts::AdjustBalance(std::int64_t player, data::Currency currency, std::int64_t amount,
                             const std::string& reason) {
  bool isChips = currency == data::Currency::Chips;
  // Check and change are one statement, so nothing can come between them. With 100 chips and an
  // amount of -150 no row matches, the balance stays, and the missing result leads to the error.
  const char* statement =
      isChips ? "update players set chips = chips + ?2 where id = ?1 and chips + ?2 >= 0 returning chips"
              : "update players set tickets = tickets + ?2 where id = ?1 and tickets + ?2 >= 0 returning tickets";
  std::optional<std::int64_t> newBalance = _database.Find<std::int64_t>(statement, player, amount);
  if (!newBalance) {
    throw ApiError(isChips ? Keys::PlayerNotEnoughChips : Keys::PlayerNotEnoughTickets);
  }
  data::ResourceUpdateMessage message{.UpdatedResources = {{currency, *newBalance, amount}}, .Reason = reason};
  // The callback holds copies, because it can run after this method has returned.
  _database.AfterCommit([this, player, message] {
    if (OnWalletChanged) {
      OnWalletChanged(player, message);
    }
  });
}

}  // namespace service
