#include "offers_service.h"

#include "data/avatars.h"
#include "data/player_profile_data.h"
#include "economy/wallet/resources_reward_popup.h"
#include "game/screens/game_readiness_kick_popup.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/server_methods.h"
#include "room/room_transitions.h"
#include "runtime/gameplay_events.h"
#include "runtime/time_service.h"
#include "services/analytics/anal_service.h"
#include "util/operation_result.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

namespace {

bool IsOfferReward(std::string_view reason) {
  using namespace data::ResourcesUpdateReason;
  constexpr std::string_view OfferReasons[] = {BankruptOfferReward, DailyBonus, LeagueRatingOfferReward,
                                               NameAndAvatarOffer,  RewardedAd, WelcomeBackBonus,
                                               WheelOfFortune};
  return std::ranges::find(OfferReasons, reason) != std::end(OfferReasons);
}

}  // namespace

OffersService::OffersService() : _refresher([this] { return Load(); }) {}

void OffersService::OnStart() {
  _events->SignedIn.Add(this, &OffersService::PreloadOffers);
  _refresher.RefreshOn(_social->ResyncNeeded);
  // Some offers depend on the league.
  _refresher.RefreshAfterRandomDelayOn(_social->SeasonStarted, _social->BreakthroughReceived);
  // With a name and an avatar, the player can claim "nameAndAvatar".
  _profileUpdates->RegisterCommand<data::PlayerProfileNameData>(this, &OffersService::UpdateOffersSoon);
  _profileUpdates->RegisterCommand<data::AvatarUpdateResult>(this, &OffersService::UpdateOffersSoon);
  _social->PlayerResourcesUpdated.Add(this, [this](const data::ResourceUpdateMessage& message) {
    const OfferHandler* bankruptHandler = FindHandler("bankrupt");
    bool mayEndBankruptcy = bankruptHandler && bankruptHandler->Offer();
    bool wasClaimedInOtherClient = IsOfferReward(message.Reason) && !IsAnyOfferBeingClaimed();
    if (mayEndBankruptcy || wasClaimedInOtherClient) {
      Start(UpdateOffersSoon());
    }
  });
  for (OfferHandler* handler : _handlers) {
    handler->OfferClaimed.Add(this, [this](const data::Offers& offers) { Refresh(offers, /*isFullUpdate=*/false); });
  }
}

/// Reloads the offers when a new day begins. The tiles also do this when their countdown ends, but not every offer has
/// a visible tile.
void OffersService::OnTick() {
  bool isRequested = _refresher.IsLoading() || _refresher.HasFailed();  // after a failure, the next request follows
  if (_offers && IsNewDay() && !isRequested) {
    Start(UpdateOffersSoon());
  }
}

OffersServerMethods& OffersService::Methods() const { return *_serverMethods->Offers; }

/// Returns false if the request has failed. Waits until no claim is in progress, because the server rejects claims of
/// old offers as soon as it has sent new ones.
Task<bool> OffersService::Load() {
  constexpr double ClaimCheckIntervalSeconds = 0.1;
  while (IsAnyOfferBeingClaimed()) {
    co_await Delay(ClaimCheckIntervalSeconds);
  }
  OfferContext context = _offerContext->Get();
  std::int64_t requestTime = _time->ServerTimestampSeconds();
  auto offers = co_await Methods().GetLobbyOffers(context, _shop->ItemsShopPlatform(), Lifetime());
  if (!offers) {
    co_return false;
  }
  if (context != _offerContext->Get()) {
    co_return co_await Load();  // a game has ended during the request, and the player may have earned other offers
  }
  bool haveShopItemsChanged = _offers && !std::ranges::equal(_offers->OfferShopItems, offers->OfferShopItems, {},
                                                             &data::ShopItemResponse::Id, &data::ShopItemResponse::Id);
  _offers = std::move(offers);
  _loadTime = requestTime;  // these are the offers of that day, even if midnight has passed since
  Refresh(_offers->Offers, /*isFullUpdate=*/true);
  if (haveShopItemsChanged) {
    Start(_shop->LoadShop());  // the server may now label another item as the best price
  }
  co_return true;
}

bool OffersService::IsAnyOfferBeingClaimed() const {
  return std::ranges::any_of(_handlers, [](const OfferHandler* handler) { return bool(handler->IsBeingClaimed); });
}

bool OffersService::IsNewDay() const {
  constexpr std::int64_t SecondsPerDay = 24 * 60 * 60;
  return _time->ServerTimestampSeconds() / SecondsPerDay > _loadTime / SecondsPerDay;
}

Task<> OffersService::UpdateOffersIfStale() {
  constexpr std::int64_t MaxAgeSeconds = 5 * 60;
  if (IsNewDay() || _time->ServerTimestampSeconds() - _loadTime > MaxAgeSeconds) {
    co_await UpdateOffers();
  }
}

/// Updates all offers if `isFullUpdate` is true, and otherwise only those in `offers`. After a claim, the server sends
/// only some of them.
void OffersService::Refresh(const data::Offers& offers, bool isFullUpdate) {
  for (OfferHandler* handler : _handlers) {
    if (isFullUpdate || offers.contains(handler->OfferName())) {
      handler->RefreshState(offers);
    }
  }
  OffersUpdated.Raise();
}

Task<> OffersService::PreloadOffers() {
  if (!_isRunning) {
    _preloadTask = UpdateOffers();
    co_await Task<>(*_preloadTask);  // a copy, because StartOffersCycle also waits for this task
  }
}

/// Waits for the offers that have been preloaded since the last cycle, or loads them now. Offers that are loaded now
/// also count as preloaded for the next call, because a pause may prevent this cycle.
Task<bool> OffersService::StartOffersCycle() {
  constexpr double RetryCheckSeconds = 1;
  CancellationToken token = _cycleCancellation;  // cancelled by a pause while the offers are loading
  if (_isRunning) {
    co_return true;
  }
  if (_preloadTask) {
    co_await *std::exchange(_preloadTask, std::nullopt);
  } else {
    co_await PreloadOffers();  // sets _preloadTask
  }
  while (_refresher.HasFailed() && !token.IsCancelled()) {
    co_await SafeDelay(RetryCheckSeconds, token);
  }
  if (token.IsCancelled()) {
    co_return false;
  }
  Start(Run(token));
  co_return true;
}

Task<> OffersService::Run(CancellationToken token) {
  if (_isRunning || token.IsCancelled()) {
    co_return;
  }
  _isRunning = true;
  LogInfo("Offers cycle started");
  co_await ProcessCycle(token);
  if (!token.IsCancelled()) {  // otherwise, PauseOffersCycle has reset _isRunning, and another cycle may be running
    _isRunning = false;
  }
  LogInfo("Offers cycle stopped");
}

Task<> OffersService::ProcessCycle(CancellationToken token) {
  if (CycleCooldown().remainingSeconds > 0) {
    co_return;
  }
  if (_queue.empty()) {
    BuildQueue();
  }
  try {
    co_await ProcessQueue(token);
  } catch (const OperationCancelled&) {
    LogInfo("Offers cycle cancelled");
  } catch (const std::exception& exception) {
    LogError("Unhandled exception in offers cycle: {0}", exception.what());
  }
  if (!token.IsCancelled()) {
    _lastCycleEndMs = _time->UptimeMs();
  }
}

/// Returns the handlers that meet a condition, sorted by descending weight. Handlers of equal weight are in the order
/// of their registration.
std::vector<OfferHandler*> OffersService::SelectHandlers(bool (OfferHandler::*condition)() const) const {
  std::multimap<int, OfferHandler*, std::greater<>> handlersByWeight;
  for (OfferHandler* handler : _handlers) {
    if (std::invoke(condition, handler)) {
      handlersByWeight.emplace(handler->PopupWeight(), handler);
    }
  }
  auto handlers = handlersByWeight | std::views::values;
  return {handlers.begin(), handlers.end()};
}

void OffersService::BuildQueue() {
  for (OfferHandler* handler : SelectHandlers(&OfferHandler::IsPopupNeeded)) {
    _queue.push_back({handler, handler->TimesShown});
  }
  LogInfo("Built offers queue with {0} elements", _queue.size());
}

OffersService::Cooldown OffersService::CooldownSince(const std::optional<std::int64_t>& startMs, int seconds) const {
  if (!startMs) {
    return {.remainingSeconds = 0, .totalSeconds = seconds};
  }
  std::int64_t elapsedSeconds = (_time->UptimeMs() - *startMs) / 1000;
  return {.remainingSeconds = std::max<std::int64_t>(seconds - elapsedSeconds, 0), .totalSeconds = seconds};
}

OffersService::Cooldown OffersService::PopupCooldown() const {
  return CooldownSince(_lastPopupMs, _offers ? _offers->CooldownBetweenPopupsSeconds : 0);
}

OffersService::Cooldown OffersService::CycleCooldown() const {
  return CooldownSince(_lastCycleEndMs, _offers ? _offers->CycleCooldownSeconds : 0);
}

/// Waits until the cooldown is over and no popup with a higher priority is open.
Task<> OffersService::WaitUntilPopupCanOpen(CancellationToken token) {
  constexpr double RewardPopupDelaySeconds = 0.5;  // until the reward of the last offer appears
  constexpr double CloseAnimationSeconds = 1;
  std::int64_t cooldownSeconds = PopupCooldown().remainingSeconds;
  if (cooldownSeconds > 0) {
    LogInfo("Wait {0}s before next popup", cooldownSeconds);
    co_await Delay(static_cast<double>(cooldownSeconds), token);
  }
  co_await Delay(RewardPopupDelaySeconds, token);
  while (PopupBase* blockingPopup = FindBlockingPopup()) {
    co_await blockingPopup->Completion();
    co_await Delay(CloseAnimationSeconds, token);
  }
}

/// Returns an open or queued popup that has priority over offers. Such a popup shows a reward, or why the player had to
/// leave a table.
PopupBase* OffersService::FindBlockingPopup() const {
  if (auto* reward = _uiController->GetActiveOrEnqueuedPopup<ResourcesRewardPopup>(PopupsQueueType::Rewards)) {
    return reward;
  }
  return _uiController->GetActiveOrEnqueuedPopup<GameReadinessKickPopup>(PopupsQueueType::KickReason);
}

/// Returns false if the server has withdrawn the popup, or if it has been shown since the queue was built, for example
/// because the player opened it.
bool OffersService::ShouldShow(const QueuedOffer& queuedOffer) {
  bool wasShownSince = queuedOffer.handler->TimesShown != queuedOffer.timesShownBefore;
  return queuedOffer.handler->IsPopupNeeded() && !wasShownSince;
}

/// Shows the queued offers one after another, and drops those that should no longer be shown.
Task<> OffersService::ProcessQueue(CancellationToken token) {
  while (!_queue.empty()) {
    const QueuedOffer queuedOffer = _queue.front();
    if (ShouldShow(queuedOffer)) {
      co_await WaitUntilPopupCanOpen(token);
    }
    if (ShouldShow(queuedOffer)) {  // false if the player has opened it in the meantime
      co_await ShowQueuedOffer(*queuedOffer.handler, token);
      if (token.IsCancelled()) {
        co_return;
      }
    }
    _queue.pop_front();
  }
}

/// Shows the offer's popup. When it closes, starts the cooldown before the next popup.
Task<> OffersService::ShowQueuedOffer(OfferHandler& handler, CancellationToken token) {
  bool shouldSkipCooldown = handler.SkipDelayAfterPopupShown();  // read now, because a claim may replace the offer
  LogInfo("Show popup for {0}", handler.OfferName());
  OffersShown.Raise(handler.OfferName(), data::OfferShownSource::FromCycle);
  co_await handler.ShowOfferPopup(token, /*manualOpen=*/false);
  if (!token.IsCancelled() && !shouldSkipCooldown) {
    _lastPopupMs = _time->UptimeMs();
  }
}

void OffersService::PauseOffersCycle() {
  std::exchange(_cycleCancellation, {}).Cancel();
  _isRunning = false;
}

void OffersService::ResumeOffersCycle() {
  if (_offers && !_queue.empty()) {
    Start(Run(_cycleCancellation));
  }
}

void OffersService::StopOffersCycle() {
  bool isInterrupted = !_queue.empty();
  if (isInterrupted) {
    _lastCycleEndMs = _time->UptimeMs();
    _queue.clear();
  }
  PauseOffersCycle();
}

Task<> OffersService::ManualShowOfferPopup(std::string name) {
  OfferHandler* handler = FindHandler(name);
  if (!handler) {
    LogError("Not found offer handler with name: {0}", name);
  } else if (!handler->Offer()) {
    LogError("Offer {0} is unavailable", name);
  } else {
    OffersShown.Raise(name, data::OfferShownSource::FromWidget);
    co_await handler->ShowOfferPopup(_cycleCancellation, /*manualOpen=*/true);  // a pause also closes this popup
  }
}

void OffersService::ShowVipOffer(const std::optional<data::PlayerVipStatusResponse>& status) {
  auto* handler = dynamic_cast<OfferHandlerOf<data::VipOfferResponse>*>(FindHandler("vip"));
  if (!handler) {
    return;
  }
  bool isVip = status && status->IsActive;
  if (!isVip && _shop->VipSubscriptionItems().empty()) {  // the popup would have nothing to show
    _uiController->EnqueueResultPopup({.Key = ResultKeys::VipNotSold});
    return;
  }
  // If the server has sent no offer, an empty one takes its place, so that the popup can report that it was seen.
  data::VipOfferResponse offer = handler->Offer() ? *handler->Offer() : data::VipOfferResponse();
  offer.VipStatus = status.value_or(data::PlayerVipStatusResponse());
  handler->RefreshState(offer);
  Start(handler->ShowOfferPopup(CancellationToken(), /*manualOpen=*/true));
}

OfferHandler* OffersService::FindHandler(std::string_view name) const {
  auto found = std::ranges::find(_handlers, name, &OfferHandler::OfferName);
  return found == _handlers.end() ? nullptr : *found;
}

std::vector<ResourceShopOfferItem> OffersService::GetActiveOffersForShop() const {
  if (!_offers) {
    return {};
  }
  std::vector<ResourceShopOfferItem> items;
  for (const data::ShopOfferItemResponse& offer : _offers->OfferShopItems) {
    const OfferHandler* handler = FindHandler(offer.OfferName);
    const ResourceShopItem* item = _shop->GetOfferItem(offer.Id);
    bool isAvailable = !handler || handler->IsAvailable();  // without a handler, it is offered only in the shop
    if (item && isAvailable) {
      items.push_back({*item, offer.OfferName, handler ? handler->EndTime() : std::nullopt});
    }
  }
  return items;
}

void OffersPreloadingManager::OnStart() {
  _roomTransitions->ExitingToLobby.Add(this, [this] {
    if (_preloadLimiter.TryCapturePerformAction()) {
      Start(_offers->PreloadOffers());
    }
  });
}

void OffersWatcher::OnStart() {
  _offers->OffersShown.Add(this, [this](const std::string& name, data::OfferShownSource source) {
    _analytics->LogOfferShown(name, source);
  });
}

}  // namespace client
