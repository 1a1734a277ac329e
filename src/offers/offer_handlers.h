#pragma once

#include "league_rating_multiplier_offer_popup.h"
#include "rewarded_offer_popup.h"
#include "runtime/time_service.h"
#include "vip_offer_popup.h"

namespace client {

class ConfigsKeeper;
class IPlatform;

/// Handles an offer that can be claimed again when the next charge is due, even if the server sends no update.
class RewardedOfferHandler : public OfferHandlerWithPopup<data::RewardedOfferResponse, RewardedOfferPopup> {
 public:
  RewardedOfferHandler() : OfferHandlerWithPopup("rewarded") {}

  bool CanClaim() const override;
};

/// Handles an offer that remains available while the multiplier is active, even if there is nothing to claim.
class LeagueRatingMultiplierOfferHandler
    : public OfferHandlerWithPopup<data::LeagueRatingMultiplierOfferResponse, LeagueRatingMultiplierOfferPopup> {
 public:
  LeagueRatingMultiplierOfferHandler() : OfferHandlerWithPopup("leagueRatingMultiplier") {}

  bool IsAvailable() const override;
};

/// Handles a discounted pack. The offer ends at its expiration date, even if the server sends no update.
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

/// Asks the player to rate the game, with the store's own dialog.
class RateUsOfferHandler : public OfferHandlerOf<data::ClaimableOfferWithPopupResponse> {
 public:
  RateUsOfferHandler() : OfferHandlerOf("rateUs") {}

 private:
  Task<> ShowPopup(CancellationToken token) override;

  Inject<IPlatform> _platform;
};

/// Shows and hides the ad banner. There is nothing to claim.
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
