#pragma once

#include <deque>

#include "economy/shop/ishop_offers.h"
#include "economy/vip/ivip_offers.h"
#include "offer_handler.h"
#include "util/rate_limiter.h"

namespace client {

class AnalService;
class GameRoomActions;

/// Knows what the player is offered, and lets it come up in the lobby, one popup after the other.
///
/// A cycle shows all that is to be shown. A pause closes what is shown, and keeps the rest for later.
class OffersService : public Service, public IShopOffers, public IVipOffers {
 public:
  Event<> OffersUpdated;
  Event<std::string, data::OfferShownSource> OffersShown;

  void OnStart() override;

  /// Loads the offers, so that the next cycle need not.
  Task<> PreloadOffers();
  Task<> UpdateOffers() override { return Load(); }

  Task<> StartOffersCycle();
  void PauseOffersCycle();
  void ResumeOffersCycle();
  void StopOffersCycle();

  bool InProcessingCycle() const { return _isRunning; }
  std::size_t QueueSize() const { return _queue.size(); }

  /// The player has asked for it. Ends when the popup has closed.
  Task<> ManualShowOfferPopup(std::string name);
  void ShowVipOffer(const std::optional<data::PlayerVipStatusResponse>& status) override;

  /// Those that the player has, the greatest weight first.
  std::vector<OfferHandler*> GetAvailableOffersHandlers() const { return Choose(&OfferHandler::IsAvailable); }
  OfferHandler* FindHandler(std::string_view name) const;  // none if there is no such kind

  std::vector<ResourceShopOfferItem> GetActiveOffersForShop() const override;

 private:
  Task<> Load();
  void Refresh(const data::Offers& offers, bool isAll);
  Task<> Run(CancellationToken token);
  Task<> ProcessCycle(CancellationToken token);
  std::vector<OfferHandler*> Choose(bool (OfferHandler::*isWanted)() const) const;
  void BuildQueue();
  Task<> ProcessQueue(CancellationToken token);
  Task<> WaitAfterLastPopup(CancellationToken token);

  Inject<OfferCircumstancesWatcher> _circumstances;
  Inject<ServerMethods> _serverMethods;
  Inject<ShopCatalogue> _shop;
  Inject<TimeService> _time;
  const std::vector<OfferHandler*> _handlers = Scope::Current().GetAll<OfferHandler>();
  std::optional<data::LobbyOfferResponse> _offers;
  std::optional<Task<>> _preload;
  std::deque<OfferHandler*> _queue;
  std::int64_t _queueBuiltMs = 0;  // these by the clock of the device
  std::optional<std::int64_t> _lastPopupMs;
  std::optional<std::int64_t> _lastCycleEndMs;
  CancellationSource _cycle;  // a new one after each pause
  bool _isRunning = false;
};

/// Loads the offers when the player leaves a table, so that they are there in the lobby.
class OffersPreloadingManager : public Service {
 public:
  void OnStart() override;

 private:
  Inject<GameRoomActions> _roomActions;
  Inject<OffersService> _offers;
  RateLimiter _preloads{3};
};

/// Counts the offers that players see.
class OffersWatcher : public Service {
 public:
  void OnStart() override;

 private:
  Inject<AnalService> _analService;
  Inject<OffersService> _offers;
};

}  // namespace client
