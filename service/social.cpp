#include <algorithm>

#include "service.h"

namespace service {

constexpr std::size_t MostUntold = 10;

/// Those who are made up sleep for eight hours a day, each in a time zone of his own.
static bool IsAwake(const Service& service, std::int64_t player) {
  constexpr int HoursOfSleep = 8;
  std::int64_t hour = service.situation.Seconds() / 3600 + player * 7;
  return service.situation.OpponentWhims == 0 || hour % 24 >= HoursOfSleep;
}

/// The hub that every player has open: it tells what happens to the player outside the games.
void AddSocial(Service& service) {
  Hub& hub = service.social;
  hub.On("SetApplicationFocus", [](Client& client, bool isInFocus) { client.isInFocus = isInFocus; });

  service.accounts.IsOnline = [&service](std::int64_t player) {
    return Accounts::IsMadeUp(player) ? IsAwake(service, player)
                                      : std::ranges::any_of(service.social.Find(player), &Client::isInFocus);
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
