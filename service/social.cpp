#include <re2/re2.h>

#include <algorithm>

#include "service.h"
#include "util/result_keys.h"

namespace service {

constexpr std::size_t MaxPendingMessages = 10;

/// Bots sleep for eight hours a day, each at a different time. They stay awake while they play with a human.
static bool IsAwake(const Service& service, std::int64_t player) {
  constexpr int HoursOfSleep = 8;
  std::int64_t hour = service.settings.NowSeconds() / 3600 + player * 7;
  auto isTheirTable = [player](const Room& room) { return room.Find(player) && room.HasHumans(); };
  return service.settings.OpponentWhims == 0 || hour % 24 >= HoursOfSleep ||
         !service.rooms.FindAll<Room>(isTheirTable).empty();
}

/// Finds players by part of their name, ignoring case.
static data::SearchPlayerResponse SearchPlayers(Service& service, const Call& call) {
  constexpr std::int64_t MaxPageSize = 100;
  constexpr std::int64_t LastPage = 1'000'000'000;
  std::string query = call.Get("query");
  if (query.empty()) {
    throw ApiError(client::ResultKeys::SocialInvalidSearchQuery);
  }
  RE2 namePattern("(?i)" + RE2::QuoteMeta(query));
  std::int64_t size = std::clamp<std::int64_t>(call.GetNumber("pageSize"), 1, MaxPageSize);
  std::int64_t skip = std::clamp<std::int64_t>(call.GetNumber("page"), 0, LastPage) * size;
  data::SearchPlayerResponse response;
  for (auto& [id, text] : service.database.Get<std::int64_t, std::string>(
           "select id, name from players where id != ? and deleted is null order by length(name), id", call.player)) {
    if (RE2::PartialMatch(text, namePattern) && --skip < 0 && std::ssize(response.Players) < size) {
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
    if (!hub.Call(player, "Player_Wallet_Update", message)) {
      auto& messages = (*pendingMessages)[player];
      messages.push_back(message);
      messages.erase(messages.begin(), messages.end() - std::min(messages.size(), MaxPendingMessages));
    }
  };
  hub.OnJoined = [&service, pendingMessages](Client& client) {
    service.friendships.OnPlayerOnline(client.owner.Player);
    for (const data::ResourceUpdateMessage& message : std::exchange((*pendingMessages)[client.owner.Player], {})) {
      client.peer->Call("Player_Wallet_Update", message);
    }
  };
}

}  // namespace service
