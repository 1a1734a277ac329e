#pragma once

#include "league_rating_multiplier_offer_popup.h"
#include "rewarded_offer_popup.h"
#include "runtime/time_service.h"
#include "vip_offer_popup.h"

namespace client {

class ConfigsKeeper;
class IPlatform;

/// Handles an offer that players can claim several times, at certain intervals. It becomes available again even if the
/// server sends no update.
class RewardedOfferHandler : public OfferHandlerWithPopup<data::RewardedOfferResponse, RewardedOfferPopup> {
 public:
  RewardedOfferHandler() : OfferHandlerWithPopup("rewarded") {}

  bool CanClaim() const override;
};

/// Handles the offer to multiply league points. It remains available while a multiplier is active, even if there is
/// nothing to claim.
class LeagueRatingMultiplierOfferHandler
    : public OfferHandlerWithPopup<data::LeagueRatingMultiplierOfferResponse, LeagueRatingMultiplierOfferPopup> {
 public:
  LeagueRatingMultiplierOfferHandler() : OfferHandlerWithPopup("leagueRatingMultiplier") {}

  bool IsAvailable() const override;
};

/// Handles an offer to buy a discounted pack. It ends at its expiration date, even if the server sends no update.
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

/// Asks the player to rate the game, using the app store's dialog.
class RateUsOfferHandler : public OfferHandlerOf<data::ClaimableOfferWithPopupResponse> {
 public:
  RateUsOfferHandler() : OfferHandlerOf("rateUs") {}

 private:
  Task<> ShowPopup(CancellationToken token) override;

  Inject<IPlatform> _platform;
};

/// Shows or hides the ad banner, as requested by the server. This offer can't be claimed.
class BannerOfferHandler : public OfferHandler {
 public:
  BannerOfferHandler() : OfferHandler("banner") {}

  const data::ClaimableOfferWithPopupResponse* Offer() const override { return nullptr; }
  void RefreshState(const data::Offers& offers) override;

 private:
  json::Raw OfferToJson() const override { return {}; }
  Task<> ShowPopup(CancellationToken token) override;

  Inject<AdvertisingService> _ads;
};

}  // namespace client
