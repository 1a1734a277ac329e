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
struct OfferCircumstances;

/// Knows what the server considers when it makes an offer.
class OfferCircumstancesWatcher : public Service {
 public:
  OfferCircumstances Get() const;

 private:
  Inject<LastGameDataKeeper> _lastGame;
  Inject<RemoteConfig> _remoteConfig;
};

/// An offer of one kind: what the server says of it, and how the player gets to see it.
class OfferHandler : public Service {
 public:
  explicit OfferHandler(std::string name) : _name(std::move(name)) {}

  /// With what has changed. Nothing if the server has taken the offer back before.
  Event<data::Offers> OfferClaimed;

  int TimesShown = 0;
  bool ManualOpen = false;  // the player has asked for it the last time
  AtomicBool IsBeingTaken;  // from the tap to the answer of the server, with the ad

  const std::string& OfferName() const { return _name; }

  /// None while the player has no such offer.
  virtual const data::ClaimableOfferWithPopupResponse* Offer() const = 0;
  virtual bool IsAvailable() const { return Offer(); }
  virtual std::optional<std::int64_t> EndTime() const { return std::nullopt; }  // in seconds, if the client knows it
  virtual bool CanClaim() const { return Offer() && Offer()->CanClaim; }
  bool IsPopupNeeded() const { return Offer() && Offer()->ShowPopup; }
  int PopupWeight() const { return Offer() ? Offer()->PopupWeight : 0; }
  bool SkipDelayAfterPopupShown() const { return !Offer() || Offer()->IgnoreCooldownBetweenPopupsAfterShow; }

  /// Takes what is said of this offer, or forgets it.
  virtual void RefreshState(const data::Offers& offers) = 0;

  /// Ends when the player has done with it.
  Task<> ShowOfferPopup(CancellationToken token, bool manualOpen);

  /// Tells whether the server has agreed. What is paid comes to the wallet, also for the ad that was seen for it.
  Task<bool> ClaimOffer(AdReward reward = {});

  // The server is told, whatever it answers.
  void RejectOffer();
  void MarkOfferAsSeen();

 protected:
  virtual json::Raw ToJson() const = 0;
  virtual Task<> ShowPopup(CancellationToken token) = 0;

  Inject<IUIController> _uiController;
  Inject<TimeService> _time;

 private:
  const std::string _name;
  Inject<OfferCircumstancesWatcher> _circumstances;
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
      LogError("The offer {0} can't be read: {1}", OfferName(), offer.error);
      offer.value.reset();  // which has what stands before the fault
    }
    _offer = std::move(offer.value);
  }

  void RefreshState(Response offer) { _offer = std::move(offer); }

 protected:
  json::Raw ToJson() const override { return {json::ToText(_offer, json::Plain)}; }

 private:
  std::optional<Response> _offer;
};

/// The popup gets the handler with Initialize.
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
