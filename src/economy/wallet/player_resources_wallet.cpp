#include "player_resources_wallet.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/server_methods.h"
#include "services/analytics/anal_service.h"
#include "services/configs/configs_keeper.h"
#include "services/player/player_profile_service.h"
#include "util/task_helper.h"

namespace client {

void PlayerResourcesWallet::OnStart() {
  _social->PlayerResourcesUpdated.Add(this, &PlayerResourcesWallet::Process);
  _social->Connected.Add(this, &PlayerResourcesWallet::Refresh);
  _social->Reconnected.Add(this, &PlayerResourcesWallet::Refresh);
}

void PlayerResourcesWallet::Process(const data::ResourceUpdateMessage& message) {
  std::vector<data::ResourceData> balances;
  for (const data::ResourceUpdateItem& item : message.UpdatedResources) {
    balances.push_back({item.Currency, item.NewValue});
  }
  _pipe->AcceptData(balances);
  const data::LobbyConfig* lobby = _configsKeeper->LobbyConfig();
  for (const data::ResourceUpdateItem& item : message.UpdatedResources) {
    if (item.ChangeValue > 0) {
      _analService->LogEarnVirtualCurrency({item.Currency, item.NewValue});
      continue;
    }
    _analService->LogSpendVirtualCurrency({item.Currency, item.NewValue});
    if (item.Currency == data::Currency::Chips && lobby) {
      _analService->LogChipsAndBets(item.NewValue, lobby->Bets);
    }
  }
}

/// All clients come back at once when a server does, so each waits as long as it likes. A connection during that wait
/// is served by it.
Task<> PlayerResourcesWallet::Refresh() {
  constexpr float LeastWait = 1;
  constexpr float MostWait = 5;
  if (!_isRefreshing.Claim()) {
    co_return;
  }
  co_await RandomSafeDelay(LeastWait, MostWait);
  _isRefreshing.Release();  // who connects from now on needs another answer
  auto player = co_await _serverMethods->Auth->GetCurrentPlayer();
  if (!player.Success()) {
    co_return;
  }
  data::ResourceUpdateMessage changes{.Reason = data::ResourcesUpdateReason::Unknown};
  const data::PlayerWallet& wallet = _profile->PlayerProfile().Wallet;
  for (auto [currency, amount] :
       {std::pair(data::Currency::Chips, player.Item.Chips), {data::Currency::Tickets, player.Item.Tickets}}) {
    if (std::int64_t before = wallet.GetResourceAmount(currency); before != amount) {
      changes.UpdatedResources.push_back({currency, amount, amount - before});
    }
  }
  if (!changes.UpdatedResources.empty()) {
    Process(changes);
  }
}

}  // namespace client
