/*
 * Adapts the general offer handling to single offer types. Some derive their availability from the
 * server time as well as from the last response, others put a condition or a platform dialog in
 * place of the usual popup, and the banner acts as soon as its state is refreshed.
 */
#include "offer_handlers.h"

#include "data/configs.h"
#include "economy/ads/advertising_service.h"
#include "services/configs/configs_keeper.h"
#include "services/sign_in/iplatform.h"

namespace client {

bool RewardedOfferHandler::CanClaim() const {
  const data::RewardedOfferResponse* offer = Offer();
  if (!offer) {
    return false;
  }
  // If CanClaim is false and the next charge is due at 1000, the offer is claimable from second
  // 1000 on, but not at 999.
  bool isNextChargeDue = offer->NextChargeTimestamp && _time->ServerTimestampSeconds() >= *offer->NextChargeTimestamp;
  return offer->CanClaim || isNextChargeDue;
}

bool LeagueRatingMultiplierOfferHandler::IsAvailable() const {
  const data::LeagueRatingMultiplierOfferResponse* offer = Offer();
  if (!offer) {
    return false;
  }
  // A missing expiry becomes 0, which has long passed, so the multiplier counts as inactive.
  bool isMultiplierActive = _time->ServerTimestampSeconds() < offer->ActiveMultiplierExpiredTimestamp.value_or(0);
  return offer->CanClaim || isMultiplierActive;
}

Task<> VipOfferHandler::ShowPopup(CancellationToken token) {
  const data::FeaturesConfig* features = _configsKeeper->FeaturesConfig();
  // Without a config, or with VIP disabled, the task completes at once and no popup opens.
  if (features && features->StableFeatures.VipEnabled) {
    co_await OfferHandlerWithPopup::ShowPopup(token);
  }
}

Task<> RateUsOfferHandler::ShowPopup(CancellationToken) {
  LogInfo("Show RateUs Offer Popup");
  if (co_await _platform->ShowRateUsDialog()) {
    // Not awaited, so the popup counts as closed before the server responds.
    Start(ClaimOffer());
  } else {
    RejectOffer();
  }
}

void BannerOfferHandler::RefreshState(const data::Offers& offers) {
  auto [banner, error] = data::GetOffer<data::BannerOfferResponse>(offers, OfferName());
  if (!banner || !error.empty()) {
    return;  // the banner stays as it is
  }
  if (banner->Show) {
    Start(_ads->ShowBannerAd());
  } else {
    _ads->HideBannerAd();  // also cancels loading
  }
}

Task<> BannerOfferHandler::ShowPopup(CancellationToken) {
  // The queue and ManualShowOfferPopup don't get here, because both require Offer(), which is null
  // for banners.
  throw std::logic_error("Banner offers are not supported popups");
  co_return;
}

}  // namespace client
