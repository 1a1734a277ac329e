#include "offers_service.h"

#include "economy/wallet/resources_reward_popup.h"
#include "game/screens/game_readiness_kick_popup.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/server_methods.h"
#include "room/game_room_actions.h"
#include "runtime/gameplay_events.h"
#include "runtime/time_service.h"
#include "services/analytics/anal_service.h"
#include "util/operation_result.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

void OffersService::OnStart() {
  _events->SignedIn.Add(this, &OffersService::PreloadOffers);
  _social->NewsMissed.Add(this, &OffersService::Load);
  _social->SeasonStarted.Add(this, &OffersService::UpdateOffersSoon);  // as some depend on the league
  _social->BreakthroughReceived.Add(this, &OffersService::UpdateOffersSoon);
  _social->PlayerResourcesUpdated.Add(this, [this] {
    if (const OfferHandler* help = FindHandler("bankrupt"); help && help->Offer()) {
      Start(UpdateOffersSoon());  // who has chips again gets no more of it
    }
  });
  for (OfferHandler* handler : _handlers) {
    handler->OfferClaimed.Add(this, [this](const data::Offers& offers) { Refresh(offers, false); });
  }
}

/// Much is offered anew each day, also what has no tile that counts down to that, or one that nobody sees.
void OffersService::OnTick() {
  if (_offers && IsNewDay() && _newDays.TryCapturePerformAction()) {
    Start(UpdateOffersSoon());
  }
}

OffersServerMethods& OffersService::Methods() const { return *_serverMethods->Offers; }

/// Not while the player takes something: the server pays that as he has seen it until it has told what is offered now.
Task<> OffersService::Load() {
  constexpr int Tries = 3;
  while (std::ranges::any_of(_handlers, [](const OfferHandler* offer) { return bool(offer->IsBeingTaken); })) {
    co_await Delay(0.1);
  }
  for (int i = 0; i < Tries; ++i) {
    auto offers = co_await Methods().GetLobbyOffers(_circumstances->Get(), _shop->ItemsShopPlatform(), Lifetime());
    if (offers) {
      _offers = std::move(offers);
      _loadTime = _time->ServerTimestampSeconds();
      Refresh(_offers->Offers, true);
      co_return;
    }
  }
  Start(LoadFirstOffers());
}

/// A lobby without any is not left so. The longer the service is in trouble, the more seldom it is asked, though never
/// so seldom that a player would notice.
Task<> OffersService::LoadFirstOffers() {
  constexpr double LongestPause = 40;
  AtomicBool::Run run(_isLoadingFirstOffers);
  for (double pause = 5; run && !_offers; pause = std::min(2 * pause, LongestPause)) {
    co_await Delay(pause);
    co_await Load();
  }
}

bool OffersService::IsNewDay() const {
  constexpr std::int64_t Day = 24 * 60 * 60;
  return _time->ServerTimestampSeconds() / Day > _loadTime / Day;
}

Task<> OffersService::UpdateOldOffers() {
  constexpr std::int64_t SecondsUntilOld = 5 * 60;
  if (IsNewDay() || _time->ServerTimestampSeconds() - _loadTime > SecondsUntilOld) {
    co_await Load();
  }
}

Task<> OffersService::UpdateOffersSoon() {
  constexpr float LeastSeconds = 1;  // so that the clock of the server has come there, too
  constexpr float MostSeconds = 4;
  AtomicBool::Run run(_isUpdatingSoon);
  if (run) {
    co_await RandomSafeDelay(LeastSeconds, MostSeconds, Lifetime());
    co_await Load();
  }
}

/// A claim tells only of some offers. The others stay as they are.
void OffersService::Refresh(const data::Offers& offers, bool isAll) {
  for (OfferHandler* handler : _handlers) {
    if (isAll || offers.contains(handler->OfferName())) {
      handler->RefreshState(offers);
    }
  }
  OffersUpdated.Raise();
}

Task<> OffersService::PreloadOffers() {
  if (!_isRunning) {
    _preload = Load();
    co_await Task<>(*_preload);
  }
}

/// What it has to load by itself serves the next start, too, unless the player comes from a table then.
Task<bool> OffersService::StartOffersCycle() {
  CancellationToken token = _cycle;
  if (_isRunning) {
    co_return true;
  }
  if (_preload) {
    Task<> load = *std::exchange(_preload, std::nullopt);
    co_await std::move(load);
  } else {
    co_await PreloadOffers();
  }
  if (!_offers || token.IsCancelled()) {
    co_return false;
  }
  Start(Run(token));
  co_return true;
}

/// Whoever was cancelled says nothing of the run that has come in its place.
Task<> OffersService::Run(CancellationToken token) {
  if (_isRunning || token.IsCancelled()) {
    co_return;
  }
  _isRunning = true;
  LogInfo("Offers cycle started");
  co_await ProcessCycle(token);
  if (!token.IsCancelled()) {
    _isRunning = false;
  }
  LogInfo("Offers cycle stopped");
}

Task<> OffersService::ProcessCycle(CancellationToken token) {
  if (CycleCooldown().left > 0) {
    co_return;
  }
  if (_queue.empty()) {
    BuildQueue();
  }
  try {
    co_await ProcessQueue(token);
  } catch (const OperationCancelled&) {
    LogInfo("Offers cycle cancelled");
  } catch (const std::exception& failure) {
    LogError("Unhandled exception in offers cycle: {0}", failure.what());
  }
  if (!token.IsCancelled()) {
    _lastCycleEndMs = _time->UptimeMs();
  }
}

/// The greatest weight first, and of equal ones the one that was registered first.
std::vector<OfferHandler*> OffersService::Choose(bool (OfferHandler::*isWanted)() const) const {
  std::vector<OfferHandler*> chosen;
  for (OfferHandler* handler : _handlers) {
    if ((handler->*isWanted)()) {
      auto place = std::ranges::upper_bound(chosen, handler->PopupWeight(), std::greater(), &OfferHandler::PopupWeight);
      chosen.insert(place, handler);
    }
  }
  return chosen;
}

void OffersService::BuildQueue() {
  std::vector<OfferHandler*> needed = Choose(&OfferHandler::IsPopupNeeded);
  for (OfferHandler* handler : needed) {
    _queue.push_back({handler, handler->TimesShown});
  }
  LogInfo("Built offers queue with {0} elements", _queue.size());
}

OffersService::Cooldown OffersService::Since(const std::optional<std::int64_t>& lastMs, int seconds) const {
  std::int64_t left = lastMs ? seconds - (_time->UptimeMs() - *lastMs) / 1000 : 0;
  return {std::max<std::int64_t>(left, 0), seconds};
}

OffersService::Cooldown OffersService::PopupCooldown() const {
  return Since(_lastPopupMs, _offers ? _offers->CooldownBetweenPopupsSeconds : 0);
}

OffersService::Cooldown OffersService::CycleCooldown() const {
  return Since(_lastCycleEndMs, _offers ? _offers->CycleCooldownSeconds : 0);
}

/// Some time after the last one, and not over anything else that the player has to see.
Task<> OffersService::WaitForTurn(CancellationToken token) {
  if (std::int64_t left = PopupCooldown().left; left > 0) {
    LogInfo("Wait {0}s before next popup", left);
    co_await Delay(static_cast<double>(left), token);
  }
  constexpr double SecondsToTell = 0.5;  // in which the server says what the last one has brought
  co_await Delay(SecondsToTell, token);
  while (PopupBase* news = FindNews()) {
    co_await news->Completion();
    co_await Delay(1, token);  // in which it goes
  }
}

/// What an offer would cover that concerns the player more: what he has just got, and why he is back in the lobby.
PopupBase* OffersService::FindNews() const {
  if (auto* reward = _uiController->GetActiveOrEnqueuedPopup<ResourcesRewardPopup>(PopupsQueueType::Rewards)) {
    return reward;
  }
  return _uiController->GetActiveOrEnqueuedPopup<GameReadinessKickPopup>(PopupsQueueType::KickReason);
}

/// Not if it has been shown since the queue was built, here or because the player has asked for it.
bool OffersService::IsDue(const Waiting& waiting) {
  return waiting.handler->IsPopupNeeded() && waiting.handler->TimesShown == waiting.timesShown;
}

Task<> OffersService::ProcessQueue(CancellationToken token) {
  while (!_queue.empty()) {
    const Waiting next = _queue.front();
    OfferHandler* handler = next.handler;
    if (IsDue(next)) {
      co_await WaitForTurn(token);
    }
    if (IsDue(next)) {  // still, as the player has not stood still meanwhile
      bool isWaitSkipped = handler->SkipDelayAfterPopupShown();
      LogInfo("Show popup for {0}", handler->OfferName());
      OffersShown.Raise(handler->OfferName(), data::OfferShownSource::FromCycle);
      co_await handler->ShowOfferPopup(token, false);
      if (token.IsCancelled()) {
        co_return;
      }
      if (!isWaitSkipped) {
        _lastPopupMs = _time->UptimeMs();
      }
    }
    _queue.pop_front();
  }
}

void OffersService::PauseOffersCycle() {
  std::exchange(_cycle, {}).Cancel();
  _isRunning = false;
}

void OffersService::ResumeOffersCycle() {
  if (_offers && !_queue.empty()) {
    Start(Run(_cycle));
  }
}

void OffersService::StopOffersCycle() {
  if (!_queue.empty()) {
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
    co_await handler->ShowOfferPopup(_cycle, true);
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
  data::VipOfferResponse offer = handler->Offer() ? *handler->Offer() : data::VipOfferResponse();
  offer.VipStatus = status.value_or(data::PlayerVipStatusResponse());
  handler->RefreshState(offer);
  Start(handler->ShowOfferPopup({}, true));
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
    if (item && (!handler || handler->IsAvailable())) {
      items.push_back({*item, offer.OfferName, handler ? handler->EndTime() : std::nullopt});
    }
  }
  return items;
}

void OffersPreloadingManager::OnStart() {
  _roomActions->ExitingToLobby.Add(this, [this] {
    if (_preloads.TryCapturePerformAction()) {
      Start(_offers->PreloadOffers());
    }
  });
}

void OffersWatcher::OnStart() {
  _offers->OffersShown.Add(this, [this](const std::string& name, data::OfferShownSource source) {
    _analService->LogOfferShown(name, source);
  });
}

}  // namespace client
