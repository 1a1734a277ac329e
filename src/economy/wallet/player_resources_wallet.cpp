#include "player_resources_wallet.h"

#include "currency_particles_popup.h"
#include "data/configs.h"
#include "itutorial_reward.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/server_methods.h"
#include "resources_reward_popup.h"
#include "services/analytics/anal_service.h"
#include "services/configs/configs_keeper.h"
#include "services/player/player_profile_service.h"

namespace client {

namespace {

enum class Presentation { None, Window, Particles, Tutorial };

Presentation PresentationOf(std::string_view reason) {
  using namespace data::ResourcesUpdateReason;
  constexpr std::pair<std::string_view, Presentation> PresentationByReason[] = {
      {RewardedAd, Presentation::Window},
      {LeagueRatingOfferReward, Presentation::Window},
      {NameAndAvatarOffer, Presentation::Particles},
      {WelcomeBackBonus, Presentation::Particles},
      {DailyBonus, Presentation::Particles},
      {BankruptOfferReward, Presentation::Particles},
      {WheelOfFortune, Presentation::Particles},
      {Tutorial, Presentation::Tutorial},
  };
  auto found = std::ranges::find(PresentationByReason, reason, &std::pair<std::string_view, Presentation>::first);
  return found == std::end(PresentationByReason) ? Presentation::None : found->second;
}

bool IsLargeEnoughToShow(const data::ResourceUpdateItem& item) {
  constexpr std::int64_t MinChips = 500;
  return item.Currency == data::Currency::Chips && item.ChangeValue >= MinChips;
}

}  // namespace

PlayerResourcesWallet::PlayerResourcesWallet()
    : _refresher([this] { return _serverMethods->Auth->GetCurrentPlayer(); },
                 [this](const auto& response) { ProcessMissedUpdate(response.Item); }) {}

void PlayerResourcesWallet::OnStart() {
  _social->PlayerResourcesUpdated.Add(this, &PlayerResourcesWallet::OnChange);
  _refresher.RefreshOn(_social->ResyncNeeded);
}

void PlayerResourcesWallet::OnChange(const data::ResourceUpdateMessage& message) {
  bool hasMissedUpdate = RecordBalances(message);
  Start(Process(message));
  if (hasMissedUpdate) {
    LogInfo("Missed a balance update before the one for {0}", message.Reason);
    Start(_social->ScheduleResync());  // also reloads the balances
  }
}

/// Stores the new balances. Returns true if an earlier message was missed. In that case, the last known balance differs
/// from the balance before this change.
bool PlayerResourcesWallet::RecordBalances(const data::ResourceUpdateMessage& message) {
  bool hasMissedUpdate = false;
  for (const data::ResourceUpdateItem& item : message.UpdatedResources) {
    if (item.Currency == data::Currency::LeaguePoints) {
      continue;  // games also change them, without such a message
    }
    std::optional<std::int64_t>& lastValue = _lastUpdates[item.Currency].value;
    std::int64_t valueBeforeChange = item.NewValue - item.ChangeValue;
    if (lastValue && *lastValue != valueBeforeChange) {
      hasMissedUpdate = true;
    }
    lastValue = item.NewValue;
  }
  return hasMissedUpdate;
}

Task<> PlayerResourcesWallet::Process(data::ResourceUpdateMessage message) {
  std::int64_t updateNumber = ++_lastUpdateNumber;
  try {
    co_await ShowReward(message);
  } catch (const std::exception&) {
    LogException(std::current_exception());  // the balances must be updated even if the reward can't be shown
  }
  Apply(message, updateNumber);
  LogAnalytics(message);
}

Task<> PlayerResourcesWallet::ShowReward(data::ResourceUpdateMessage message) {
  switch (PresentationOf(message.Reason)) {
    case Presentation::None:
      break;
    case Presentation::Window:
      if (auto* window =
              _uiController->EnqueuePopup<ResourcesRewardPopup>(message, {.queue = PopupsQueueType::Rewards})) {
        co_await window->Completion();
      }
      break;
    case Presentation::Particles:  // not awaited: the amount is hidden from the displayed balance until they land
      CurrencyParticlesPopup::EnqueueAll(*_uiController, message.UpdatedResources);
      break;
    case Presentation::Tutorial:
      if (_tutorialReward && std::ranges::any_of(message.UpdatedResources, IsLargeEnoughToShow)) {
        co_await _tutorialReward->Show(message);
      }
      break;
  }
}

/// Updates the balances after a reward has been shown. Ignores outdated balances, because reward popups may close out
/// of order.
void PlayerResourcesWallet::Apply(const data::ResourceUpdateMessage& message, std::int64_t updateNumber) {
  std::vector<data::ResourceData> balances;
  for (const data::ResourceUpdateItem& item : message.UpdatedResources) {
    LastUpdate& last = _lastUpdates[item.Currency];
    bool isOutdated = updateNumber < last.number;
    if (!isOutdated) {
      last.number = updateNumber;
      balances.push_back({item.Currency, item.NewValue});
    }
  }
  _profileUpdates->AcceptData(balances);
}

/// Analytics expects the new balance in each event, not the change.
void PlayerResourcesWallet::LogAnalytics(const data::ResourceUpdateMessage& message) const {
  const data::LobbyConfig* lobby = _configsKeeper->LobbyConfig();
  for (const data::ResourceUpdateItem& item : message.UpdatedResources) {
    if (item.ChangeValue > 0) {
      _analytics->LogEarnVirtualCurrency({item.Currency, item.NewValue});
      continue;
    }
    _analytics->LogSpendVirtualCurrency({item.Currency, item.NewValue});
    if (item.Currency == data::Currency::Chips && lobby) {
      _analytics->LogChipsAndBets(item.NewValue, lobby->Bets);  // only logs that the player is short of chips
    }
  }
}

/// Stores the balances of `player`. If they differ from the last known ones, treats this like an update from the
/// server.
void PlayerResourcesWallet::ProcessMissedUpdate(const data::CurrentPlayer& player) {
  data::ResourceUpdateMessage missedUpdate{.Reason = data::ResourcesUpdateReason::Unknown};
  const data::PlayerWallet& wallet = _profile->PlayerProfile().Wallet;
  const data::ResourceData balances[] = {{data::Currency::Chips, player.Chips},
                                         {data::Currency::Tickets, player.Tickets}};
  for (const auto& [currency, amount] : balances) {
    std::int64_t previousAmount = _lastUpdates[currency].value.value_or(wallet.GetResourceAmount(currency));
    _lastUpdates[currency].value = amount;
    if (previousAmount != amount) {
      missedUpdate.UpdatedResources.push_back({currency, amount, amount - previousAmount});
    }
  }
  if (!missedUpdate.UpdatedResources.empty()) {
    Start(Process(missedUpdate));
  }
}

}  // namespace client
