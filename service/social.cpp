#include <re2/re2.h>

#include <algorithm>

#include "service.h"
#include "util/result_keys.h"

namespace service {

constexpr std::size_t MostUntold = 10;

/// Those who are made up sleep for eight hours a day, each in a time zone of his own. Who plays with people stays up.
static bool IsAwake(const Service& service, std::int64_t player) {
  constexpr int HoursOfSleep = 8;
  std::int64_t hour = service.situation.Seconds() / 3600 + player * 7;
  auto isTheirTable = [player](const Room& room) { return room.Find(player) && room.HasPeople(); };
  return service.situation.OpponentWhims == 0 || hour % 24 >= HoursOfSleep ||
         !service.rooms.FindAll<Room>(isTheirTable).empty();
}

/// Those with this in their names, whatever the size of its letters.
static data::SearchPlayerResponse SearchPlayers(Service& service, const Call& call) {
  constexpr std::int64_t MostAtOnce = 100;
  constexpr std::int64_t LastPage = 1'000'000'000;
  std::string query = call.Get("query");
  if (query.empty()) {
    throw Refusal(client::ResultKeys::SocialInvalidSearchQuery);
  }
  RE2 name("(?i)" + RE2::QuoteMeta(query));
  std::int64_t size = std::clamp<std::int64_t>(call.GetNumber("pageSize"), 1, MostAtOnce);
  std::int64_t before = std::clamp<std::int64_t>(call.GetNumber("page"), 0, LastPage) * size;
  data::SearchPlayerResponse found;
  for (auto& [id, text] : service.database.Get<std::int64_t, std::string>(
           "select id, name from players where id != ? and deleted is null order by length(name), id", call.player)) {
    if (RE2::PartialMatch(text, name) && --before < 0 && std::ssize(found.Players) < size) {
      data::PlayerPublicFromSearchResponse& player = found.Players.emplace_back();
      static_cast<data::PlayerPublic&>(player) = service.accounts.GetCard(id);
      player.IsFriend = service.friendships.AreFriends(call.player, id);
    }
  }
  return found;
}

/// The hub that every player has open: it tells what happens to the player outside the games.
void AddSocial(Service& service) {
  Hub& hub = service.social;
  hub.On("SetApplicationFocus", [](Client&, bool) {});  // who looks at another window is there all the same

  service.api.Add("GET /social/searchPlayer", [&](const Call& call) { return SearchPlayers(service, call); });

  service.accounts.IsOnline = [&service](std::int64_t player) {
    return Accounts::IsMadeUp(player) ? IsAwake(service, player) : !service.social.Find(player).empty();
  };

  // Who is not there hears of it later: the reward for the tutorial comes before the client has opened this hub.
  auto untold = std::make_shared<std::map<std::int64_t, std::vector<data::ResourceUpdateMessage>>>();
  service.accounts.WalletChanged = [&hub, untold](std::int64_t player, const data::ResourceUpdateMessage& message) {
    if (!hub.Call(player, "Player_Wallet_Update", message)) {
      auto& messages = (*untold)[player];
      messages.push_back(message);
      messages.erase(messages.begin(), messages.end() - std::min(messages.size(), MostUntold));
    }
  };
  hub.Joined = [&service, untold](Client& client) {
    service.friendships.OnCameOnline(client.owner.Player);
    for (const data::ResourceUpdateMessage& message : std::exchange((*untold)[client.owner.Player], {})) {
      client.peer->Call("Player_Wallet_Update", message);
    }
  };
}

}  // namespace service
