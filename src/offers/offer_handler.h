#pragma once

#include "data/offers.h"
#include "economy/ads/ad_reward.h"
#include "engine/core/scope.h"
#include "runtime/iui_controller.h"
#include "util/atomic_bool.h"

namespace client {

class LastGameDataKeeper;
class RemoteConfig;
class ServerMethods;
class ShopCatalogue;
class TimeService;
struct OfferContext;

/// Collects data about the player's last game and expected behaviour. The server uses it to select offers.
class OfferContextProvider : public Service {
 public:
  OfferContext Get() const;

 private:
  Inject<LastGameDataKeeper> _lastGame;
  Inject<RemoteConfig> _remoteConfig;
};

/// Handles one type of offer. Stores its current state, shows its popup, and claims it.
class OfferHandler : public Service {
 public:
  explicit OfferHandler(std::string name) : _name(std::move(name)) {}

  /// Raised after a successful claim. Passes the offers that have changed.
  Event<data::Offers> OfferClaimed;

  int TimesShown = 0;
  bool ManualOpen = false;    // true if the player opened the popup themselves
  AtomicBool IsBeingClaimed;  // from the player's tap until the server responds

  const std::string& OfferName() const { return _name; }

  /// Returns null if the player currently has no offer of this type.
  virtual const data::ClaimableOfferWithPopupResponse* Offer() const = 0;
  virtual bool IsAvailable() const { return Offer(); }
  virtual std::optional<std::int64_t> EndTime() const { return std::nullopt; }  // in seconds since 1970, if known
  virtual bool CanClaim() const { return Offer() && Offer()->CanClaim; }
  bool IsPopupNeeded() const { return Offer() && Offer()->ShowPopup; }
  int PopupWeight() const { return Offer() ? Offer()->PopupWeight : 0; }
  bool SkipDelayAfterPopupShown() const { return !Offer() || Offer()->IgnoreCooldownBetweenPopupsAfterShow; }

  /// Updates the state, or clears it if `offers` doesn't contain this offer.
  virtual void RefreshState(const data::Offers& offers) = 0;

  /// Completes when the popup closes.
  Task<> ShowOfferPopup(CancellationToken token, bool manualOpen);

  /// Returns true if the server accepts the claim. Otherwise, `reward` is not used up.
  Task<bool> ClaimOffer(AdReward reward = {});

  // These notify the server without waiting for its response.
  void RejectOffer();
  void MarkOfferAsSeen();

 protected:
  /// Returns the last known state of the offer. If the response to a claim is lost, a comparison shows whether the
  /// claim has succeeded.
  virtual json::Raw OfferToJson() const = 0;

  virtual Task<> ShowPopup(CancellationToken token) = 0;

  Inject<IUIController> _uiController;
  Inject<TimeService> _time;

 private:
  const std::string _name;
  Inject<OfferContextProvider> _offerContext;
  Inject<ServerMethods> _serverMethods;
  Inject<ShopCatalogue> _shop;
};

template <class Response>
class OfferHandlerOf : public OfferHandler {
 public:
  using OfferHandler::OfferHandler;

  const Response* Offer() const override { return _offer ? &*_offer : nullptr; }

  void RefreshState(const data::Offers& offers) override {
    auto offer = data::GetOffer<Response>(offers, OfferName());
    if (!offer) {
      LogError("Can't read the offer {0}: {1}", OfferName(), offer.error);
      offer.value.reset();  // may have been parsed only in part
    }
    _offer = std::move(offer.value);
  }

  void RefreshState(Response offer) { _offer = std::move(offer); }

 protected:
  json::Raw OfferToJson() const override { return {json::ToText(_offer, json::Plain)}; }

 private:
  std::optional<Response> _offer;
};

/// An OfferHandler that opens a `Popup`, and passes itself to the popup's Initialize().
template <class Response, class Popup>
class OfferHandlerWithPopup : public OfferHandlerOf<Response> {
 public:
  using OfferHandlerOf<Response>::OfferHandlerOf;

 protected:
  Task<> ShowPopup(CancellationToken token) override {
    LogInfo("Show {0} Offer Popup", this->OfferName());
    OfferHandlerOf<Response>* handler = this;
    if (auto* popup = this->_uiController->template EnqueuePopup<Popup>(handler, {.cancellation = token})) {
      co_await popup->Completion();
    }
  }
};

}  // namespace client
