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
#include "util/task_helper.h"

namespace client {

namespace {

enum class Presentation { None, Window, Particles, Tutorial };

Presentation PresentationOf(std::string_view reason) {
  using namespace data::ResourcesUpdateReason;
  constexpr std::pair<std::string_view, Presentation> All[] = {
      {RewardedAd, Presentation::Window},
      {LeagueRatingOfferReward, Presentation::Window},
      {NameAndAvatarOffer, Presentation::Particles},
      {WelcomeBackBonus, Presentation::Particles},
      {DailyBonus, Presentation::Particles},
      {BankruptOfferReward, Presentation::Particles},
      {WheelOfFortune, Presentation::Particles},
      {Tutorial, Presentation::Tutorial},
  };
  auto found = std::ranges::find(All, reason, &std::pair<std::string_view, Presentation>::first);
  return found == std::end(All) ? Presentation::None : found->second;
}

bool IsLargeEnoughToShow(const data::ResourceUpdateItem& item) {
  constexpr std::int64_t LeastChips = 500;
  return item.Currency == data::Currency::Chips && item.ChangeValue >= LeastChips;
}

}  // namespace

void PlayerResourcesWallet::OnStart() {
  _social->PlayerResourcesUpdated.Add(this, &PlayerResourcesWallet::OnChange);
  _social->NewsMissed.Add(this, &PlayerResourcesWallet::Refresh);
}

void PlayerResourcesWallet::OnChange(const data::ResourceUpdateMessage& message) {
  bool isWhole = Continues(message);
  Start(Process(message));
  if (!isWhole) {
    LogInfo("A change of the balances has not been told before that for {0}", message.Reason);
    Start(_social->TellOfMissedNews());
  }
}

/// Whether each balance has changed from what it was after the change that was told before.
bool PlayerResourcesWallet::Continues(const data::ResourceUpdateMessage& message) {
  bool isWhole = true;
  for (const data::ResourceUpdateItem& item : message.UpdatedResources) {
    std::optional<std::int64_t> before = std::exchange(_told[item.Currency].value, item.NewValue);
    isWhole = isWhole && (!before || *before == item.NewValue - item.ChangeValue);
  }
  return isWhole;
}

Task<> PlayerResourcesWallet::Process(data::ResourceUpdateMessage message) {
  std::int64_t order = ++_changes;
  try {
    co_await Present(message);
  } catch (const std::exception&) {
    LogFailure(std::current_exception());  // the balances are as they are, shown or not
  }
  Apply(message, order);
  Report(message);
}

Task<> PlayerResourcesWallet::Present(data::ResourceUpdateMessage message) {
  switch (PresentationOf(message.Reason)) {
    case Presentation::None:
      break;
    case Presentation::Window:
      if (auto* window =
              _uiController->EnqueuePopup<ResourcesRewardPopup>(message, {.queue = PopupsQueueType::Rewards})) {
        co_await window->Completion();
      }
      break;
    case Presentation::Particles:
      for (const data::ResourceUpdateItem& item : message.UpdatedResources) {
        if (item.Currency != data::Currency::LeaguePoints) {
          _uiController->EnqueuePopup<CurrencyParticlesPopup>(data::ResourceData{item.Currency, item.ChangeValue},
                                                              {.queue = PopupsQueueType::CurrencyParticles});
        }
      }
      break;
    case Presentation::Tutorial:
      if (_tutorialReward && std::ranges::any_of(message.UpdatedResources, IsLargeEnoughToShow)) {
        co_await _tutorialReward->Show(message);
      }
      break;
  }
}

/// What was told later counts, also if it was shown before.
void PlayerResourcesWallet::Apply(const data::ResourceUpdateMessage& message, std::int64_t order) {
  std::vector<data::ResourceData> balances;
  for (const data::ResourceUpdateItem& item : message.UpdatedResources) {
    if (Told& told = _told[item.Currency]; told.order <= order) {
      told.order = order;
      balances.push_back({item.Currency, item.NewValue});
    }
  }
  _pipe->AcceptData(balances);
}

void PlayerResourcesWallet::Report(const data::ResourceUpdateMessage& message) const {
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

Task<> PlayerResourcesWallet::Refresh() {
  constexpr double SecondsBetweenTries = 1;
  _refresh.Change();
  auto player = co_await AskUntilSuccess<data::CurrentPlayer>(*this, SecondsBetweenTries, _refresh.Token(), [this] {
    return _serverMethods->Auth->GetCurrentPlayer(_refresh.Token());
  });
  if (!player.Success()) {
    co_return;  // as it has begun anew
  }
  data::ResourceUpdateMessage missed{.Reason = data::ResourcesUpdateReason::Unknown};
  const data::PlayerWallet& wallet = _profile->PlayerProfile().Wallet;
  for (auto [currency, amount] :
       {std::pair(data::Currency::Chips, player.Item.Chips), {data::Currency::Tickets, player.Item.Tickets}}) {
    std::int64_t before = _told[currency].value.value_or(wallet.GetResourceAmount(currency));
    _told[currency].value = amount;
    if (before != amount) {
      missed.UpdatedResources.push_back({currency, amount, amount - before});
    }
  }
  if (!missed.UpdatedResources.empty()) {
    co_await Process(missed);
  }
}

}  // namespace client
