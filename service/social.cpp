#include <re2/re2.h>

#include <algorithm>

#include "engine/core/text.h"
#include "service.h"

namespace service {

constexpr std::size_t MaxPendingMessages = 10;

/// Bots sleep for eight hours a day, each at a different time. They are awake while they chat or play with a human.
static bool IsAwake(const Service& service, std::int64_t bot) {
  constexpr int HoursOfSleep = 8;
  std::int64_t bedtimeOffsetHours = bot * 7;
  std::int64_t hoursSinceBedtime = (service.settings.NowSeconds() / 3600 + bedtimeOffsetHours) % 24;
  bool isSleepDisabled = service.settings.BotActivity == 0;  // for tests, which run at any time of day
  if (isSleepDisabled || hoursSinceBedtime >= HoursOfSleep || service.chats.HasJustReplied(bot)) {
    return true;
  }
  auto isPlayingWithHuman = [bot](const Room& room) { return room.Find(bot) && room.HasHumans(); };
  return !service.rooms.FindAll<Room>(isPlayingWithHuman).empty();
}

/// Finds players by part of their name, ignoring case. The shortest names come first, because they match best.
static data::SearchPlayerResponse SearchPlayers(Service& service, const Call& call) {
  constexpr std::int64_t MaxPageSize = 100;
  constexpr std::int64_t MaxPage = 1'000'000'000;          // keeps firstIndex from overflowing
  const std::string query(core::Trim(call.Get("query")));  // on-screen keyboards add a space after suggested words
  if (query.empty()) {
    return {};  // not an error, because clients would repeat the search
  }
  RE2 queryPattern("(?i)" + RE2::QuoteMeta(query));  // SQLite can only ignore the case of ASCII letters
  std::int64_t pageSize = std::clamp<std::int64_t>(call.GetNumber("pageSize"), 1, MaxPageSize);
  std::int64_t firstIndex = std::clamp<std::int64_t>(call.GetNumber("page"), 0, MaxPage) * pageSize;
  std::int64_t matchCount = 0;
  auto rows = service.database.Get<std::int64_t, std::string>(
      "select id, name from players where id != ? and deleted is null order by length(name), id", call.player);
  data::SearchPlayerResponse response;
  for (const auto& [id, name] : rows) {
    if (!RE2::PartialMatch(name, queryPattern)) {
      continue;
    }
    std::int64_t matchIndex = matchCount++;
    if (matchIndex >= firstIndex && matchIndex < firstIndex + pageSize) {
      data::PlayerPublicFromSearchResponse& player = response.Players.emplace_back();
      static_cast<data::PlayerPublic&>(player) = service.accounts.GetPublicInfo(id);
      player.IsFriend = service.friendships.AreFriends(call.player, id);
    }
  }
  return response;
}

/// Sets up the hub that every client keeps open. It notifies players of everything that happens outside games.
void AddSocialRoutes(Service& service) {
  Hub& hub = service.social;
  hub.On("SetApplicationFocus", [](Client&, bool) {});  // players in the background still count as online

  service.api.Add("GET /social/searchPlayer", [&](const Call& call) { return SearchPlayers(service, call); });

  service.accounts.IsOnline = [&service](std::int64_t player) {
    return Accounts::IsBot(player) ? IsAwake(service, player) : !service.social.Find(player).empty();
  };

  // Stores messages for players who are not connected. For example, the reward for the tutorial is paid before the
  // client has opened this hub.
  auto pendingMessages = std::make_shared<std::map<std::int64_t, std::vector<data::ResourceUpdateMessage>>>();
  service.accounts.OnWalletChanged = [&hub, pendingMessages](std::int64_t player,
                                                             const data::ResourceUpdateMessage& message) {
    bool isSent = hub.Call(player, "Player_Wallet_Update", message);
    if (!isSent) {
      auto& messages = (*pendingMessages)[player];
      messages.push_back(message);
      if (messages.size() > MaxPendingMessages) {
        messages.erase(messages.begin());
      }
    }
  };
  hub.OnJoined = [&service, pendingMessages](Client& client) {
    service.friendships.OnPlayerOnline(client.owner.Player);
    for (const data::ResourceUpdateMessage& message : (*pendingMessages)[client.owner.Player]) {
      client.peer->Call("Player_Wallet_Update", message);
    }
    pendingMessages->erase(client.owner.Player);
  };
}

}  // namespace service
