#pragma once

#include "league_rating_multiplier_offer_popup.h"
#include "rewarded_offer_popup.h"
#include "runtime/time_service.h"
#include "vip_offer_popup.h"

namespace client {

class ConfigsKeeper;
class IPlatform;

/// The client knows by itself when the next reward is due.
class RewardedOfferHandler : public OfferHandlerWithPopup<data::RewardedOfferResponse, RewardedOfferPopup> {
 public:
  RewardedOfferHandler() : OfferHandlerWithPopup("rewarded") {}

  bool CanClaim() const override;
};

/// It is there as long as there are more points, whether there is another ad or not.
class LeagueRatingMultiplierOfferHandler
    : public OfferHandlerWithPopup<data::LeagueRatingMultiplierOfferResponse, LeagueRatingMultiplierOfferPopup> {
 public:
  LeagueRatingMultiplierOfferHandler() : OfferHandlerWithPopup("leagueRatingMultiplier") {}

  bool IsAvailable() const override;
};

/// A pack for less than usual, which the server has not to take back when its time is over.
template <class Popup>
class PaymentOfferHandler : public OfferHandlerWithPopup<data::PaymentOfferResponse, Popup> {
 public:
  using OfferHandlerWithPopup<data::PaymentOfferResponse, Popup>::OfferHandlerWithPopup;

  bool IsAvailable() const override {
    return this->Offer() && this->_time->ServerTimestampSeconds() < this->Offer()->ExpirationDate;
  }
  std::optional<std::int64_t> EndTime() const override {
    return this->Offer() ? std::optional(this->Offer()->ExpirationDate) : std::nullopt;
  }
};

class VipOfferHandler : public OfferHandlerWithPopup<data::VipOfferResponse, VipOfferPopup> {
 public:
  VipOfferHandler() : OfferHandlerWithPopup("vip") {}

 private:
  Task<> ShowPopup(CancellationToken token) override;

  Inject<ConfigsKeeper> _configsKeeper;
};

/// Asks whether the player likes the game, in the way of the store.
class RateUsOfferHandler : public OfferHandlerOf<data::ClaimableOfferWithPopupResponse> {
 public:
  RateUsOfferHandler() : OfferHandlerOf("rateUs") {}

 private:
  Task<> ShowPopup(CancellationToken token) override;

  Inject<IPlatform> _platform;
};

/// Lets the banner come and go. There is nothing to claim.
class BannerOfferHandler : public OfferHandler {
 public:
  BannerOfferHandler() : OfferHandler("banner") {}

  const data::ClaimableOfferWithPopupResponse* Offer() const override { return nullptr; }
  void RefreshState(const data::Offers& offers) override;

 private:
  json::Raw ToJson() const override { return {}; }
  Task<> ShowPopup(CancellationToken token) override;

  Inject<AdvertisingService> _ads;
};

}  // namespace client
