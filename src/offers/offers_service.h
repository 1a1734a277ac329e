#pragma once

#include <deque>

#include "economy/shop/ishop_offers.h"
#include "economy/shop/shop_catalogue.h"
#include "economy/vip/ivip_offers.h"
#include "net/rest/methods/offers_server_methods.h"
#include "offer_handler.h"
#include "util/atomic_bool.h"
#include "util/rate_limiter.h"

namespace client {

class AnalService;
class GameplayEvents;
class GameRoomActions;
class PopupBase;
class SocialSocketActions;

/// Knows what the player is offered, and lets it come up in the lobby, one popup after the other.
///
/// A cycle shows all that is to be shown. A pause closes what is shown, and keeps the rest for later.
class OffersService : public Service, public IShopOffers, public IVipOffers {
 public:
  Event<std::string, data::OfferShownSource> OffersShown;

  void OnStart() override;
  void OnTick() override;

  /// Loads the offers, so that the next cycle need not.
  Task<> PreloadOffers();
  Task<> UpdateOffers() override { return Load(); }

  /// For a moment that is the same for all clients, which are not to ask at once.
  Task<> UpdateOffersSoon();

  /// Only if they are so old that the server may pay something else by now.
  Task<> UpdateOldOffers();

  /// Tells whether one goes on now. None does if there was a pause before the offers were there.
  Task<bool> StartOffersCycle();
  void PauseOffersCycle();
  void ResumeOffersCycle();
  void StopOffersCycle();

  bool InProcessingCycle() const { return _isRunning; }
  std::size_t QueueSize() const { return _queue.size(); }

  /// How long something still waits, and how long it does in all, in seconds.
  struct Cooldown {
    std::int64_t left = 0;
    std::int64_t whole = 0;
  };
  Cooldown PopupCooldown() const;
  Cooldown CycleCooldown() const;

  /// The player has asked for it. Ends when the popup has closed.
  Task<> ManualShowOfferPopup(std::string name);
  void ShowVipOffer(const std::optional<data::PlayerVipStatusResponse>& status) override;

  /// Those that the player has, the greatest weight first.
  std::vector<OfferHandler*> GetAvailableOffersHandlers() const { return Choose(&OfferHandler::IsAvailable); }
  OfferHandler* FindHandler(std::string_view name) const;  // none if there is no such kind

  std::vector<ResourceShopOfferItem> GetActiveOffersForShop() const override;

  /// Asks the server for one offer alone. None if it does not answer. The handlers keep what they have.
  template <class T>
  Task<std::optional<T>> GetLobbyOffer(std::string name) {
    auto answer = co_await Methods().GetLobbyOffer<data::GetLobbyOfferResponse<T>>(
        std::move(name), _circumstances->Get(), _shop->ItemsShopPlatform(), Lifetime());
    co_return answer ? std::optional(std::move(answer->Offer)) : std::nullopt;
  }

 private:
  struct Waiting {
    OfferHandler* handler;
    int timesShown;  // before the queue was built
  };

  OffersServerMethods& Methods() const;
  Task<> Load();
  Task<> LoadFirstOffers();
  bool IsNewDay() const;  // since they were loaded
  void Refresh(const data::Offers& offers, bool isAll);
  Task<> Run(CancellationToken token);
  Task<> ProcessCycle(CancellationToken token);
  std::vector<OfferHandler*> Choose(bool (OfferHandler::*isWanted)() const) const;
  void BuildQueue();
  static bool IsDue(const Waiting& waiting);
  Task<> ProcessQueue(CancellationToken token);
  Task<> WaitForTurn(CancellationToken token);
  PopupBase* FindNews() const;
  Cooldown Since(const std::optional<std::int64_t>& lastMs, int seconds) const;

  Inject<GameplayEvents> _events;
  Inject<OfferCircumstancesWatcher> _circumstances;
  Inject<ServerMethods> _serverMethods;
  Inject<ShopCatalogue> _shop;
  Inject<SocialSocketActions> _social;
  Inject<TimeService> _time;
  Inject<IUIController> _uiController;
  const std::vector<OfferHandler*> _handlers = Scope::Current().GetAll<OfferHandler>();
  std::optional<data::LobbyOfferResponse> _offers;
  std::int64_t _loadTime = 0;  // of them, by the clock of the server
  RateLimiter _newDays{60};
  std::optional<Task<>> _preload;
  std::deque<Waiting> _queue;
  std::optional<std::int64_t> _lastPopupMs;  // these by the clock of the device
  std::optional<std::int64_t> _lastCycleEndMs;
  CancellationSource _cycle;  // a new one after each pause
  bool _isRunning = false;
  AtomicBool _isUpdatingSoon;
  AtomicBool _isLoadingFirstOffers;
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
