#pragma once

#include <deque>

#include "economy/shop/ishop_offers.h"
#include "economy/shop/shop_catalogue.h"
#include "economy/vip/ivip_offers.h"
#include "net/rest/methods/offers_server_methods.h"
#include "offer_handler.h"
#include "util/data_pipe.h"
#include "util/rate_limiter.h"
#include "util/refresher.h"

namespace data {
struct PlayerProfileData;
}  // namespace data

namespace client {

class AnalService;
class GameplayEvents;
class PopupBase;
class RoomTransitions;
class SocialSocketActions;

/// Loads the player's offers, and shows their popups in the lobby, one after another. A cycle shows all popups that are
/// due. Pausing a cycle closes the current popup and keeps the others for later.
class OffersService : public Service, public IShopOffers, public IVipOffers {
 public:
  OffersService();

  Event<std::string, data::OfferShownSource> OffersShown;

  void OnStart() override;
  void OnTick() override;

  /// Loads the offers for the next cycle in advance.
  Task<> PreloadOffers();
  Task<> UpdateOffers() override { return _refresher.Refresh(); }
  Task<> UpdateOffersIfStale() override;

  /// Reloads the offers after a random delay. Use this for events that reach all clients at the same time.
  Task<> UpdateOffersSoon() { return _refresher.RefreshAfterRandomDelay(); }

  /// Starts showing the popups that are due. Returns false if the cycle is paused while the offers are loading.
  Task<bool> StartOffersCycle();
  void PauseOffersCycle();
  void ResumeOffersCycle();
  void StopOffersCycle();

  bool InProcessingCycle() const { return _isRunning; }
  std::size_t QueueSize() const { return _queue.size(); }

  struct Cooldown {
    std::int64_t remainingSeconds = 0;
    std::int64_t totalSeconds = 0;
  };
  Cooldown PopupCooldown() const;
  Cooldown CycleCooldown() const;

  /// Shows the popup of an offer that the player has tapped. Completes when the popup closes.
  Task<> ManualShowOfferPopup(std::string name);
  void ShowVipOffer(const std::optional<data::PlayerVipStatusResponse>& status) override;

  /// Returns the player's available offers, in descending order of weight.
  std::vector<OfferHandler*> GetAvailableOffersHandlers() const { return SelectHandlers(&OfferHandler::IsAvailable); }
  OfferHandler* FindHandler(std::string_view name) const;  // null if the name is unknown

  std::vector<ResourceShopOfferItem> GetActiveOffersForShop() const override;

  /// Requests a single offer without updating its handler. Returns nullopt if the request fails.
  template <class T>
  Task<std::optional<T>> GetLobbyOffer(std::string name) {
    auto response = co_await Methods().GetLobbyOffer<data::GetLobbyOfferResponse<T>>(
        std::move(name), _offerContext->Get(), _shop->ItemsShopPlatform(), Lifetime());
    co_return response ? std::optional(std::move(response->Offer)) : std::nullopt;
  }

 private:
  struct QueuedOffer {
    OfferHandler* handler;
    int timesShownBefore;  // when the queue was built
  };

  OffersServerMethods& Methods() const;
  Task<bool> Load();
  bool IsAnyOfferBeingClaimed() const;
  bool IsNewDay() const;  // true if a new day has begun since the offers were requested
  void Refresh(const data::Offers& offers, bool isFullUpdate);
  Task<> Run(CancellationToken token);
  Task<> ProcessCycle(CancellationToken token);
  std::vector<OfferHandler*> SelectHandlers(bool (OfferHandler::*condition)() const) const;
  void BuildQueue();
  static bool ShouldShow(const QueuedOffer& queuedOffer);
  Task<> ProcessQueue(CancellationToken token);
  Task<> ShowQueuedOffer(OfferHandler& handler, CancellationToken token);
  Task<> WaitUntilPopupCanOpen(CancellationToken token);
  PopupBase* FindBlockingPopup() const;
  Cooldown CooldownSince(const std::optional<std::int64_t>& startMs, int seconds) const;

  Inject<GameplayEvents> _events;
  Inject<OfferContextProvider> _offerContext;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  Inject<ServerMethods> _serverMethods;
  Inject<ShopCatalogue> _shop;
  Inject<SocialSocketActions> _social;
  Inject<TimeService> _time;
  Inject<IUIController> _uiController;
  const std::vector<OfferHandler*> _handlers = Scope::Current().GetAll<OfferHandler>();
  std::optional<data::LobbyOfferResponse> _offers;
  std::int64_t _loadTime = 0;  // when the offers were requested, in server time
  std::optional<Task<>> _preloadTask;
  std::deque<QueuedOffer> _queue;
  std::optional<std::int64_t> _lastPopupMs;  // device uptime when the last popup closed
  std::optional<std::int64_t> _lastCycleEndMs;
  CancellationSource _cycleCancellation;  // replaced after each pause
  bool _isRunning = false;
  Refresher _refresher;
};

/// Preloads the offers when the player leaves a table, so that they are ready in the lobby.
class OffersPreloadingManager : public Service {
 public:
  void OnStart() override;

 private:
  Inject<RoomTransitions> _roomTransitions;
  Inject<OffersService> _offers;
  RateLimiter _preloadLimiter{3};
};

/// Reports to analytics which offers the player sees.
class OffersWatcher : public Service {
 public:
  void OnStart() override;

 private:
  Inject<AnalService> _analytics;
  Inject<OffersService> _offers;
};

}  // namespace client
