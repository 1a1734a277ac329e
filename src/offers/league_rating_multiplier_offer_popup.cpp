#include "league_rating_multiplier_offer_popup.h"

#include "runtime/time_service.h"

namespace client {

bool LeagueRatingMultiplierOfferPopup::TryShowOffer() {
  constexpr int SecondsPerMinute = 60;
  const data::LeagueRatingMultiplierOfferResponse& offer = Offer();
  bool isActive = offer.ActiveMultiplierExpiredTimestamp &&
                  _time->ServerTimestampSeconds() < *offer.ActiveMultiplierExpiredTimestamp;
  if (!offer.CanClaim && !isActive) {
    return false;
  }
  std::string minutes =
      offer.MultiplierDurationSeconds ? std::to_string(*offer.MultiplierDurationSeconds / SecondsPerMinute) : "";
  _minutes->SetActive(!isActive);
  _minutes->SetTextWithLocalizedValues(minutes + " {0}", {"ui.rating_booster.caption.time_amount"});
  _multiplierExpiredTimer->SetActive(isActive);
  if (isActive) {
    _multiplierExpiredTimer->RunUntilTimestampSeconds(*offer.ActiveMultiplierExpiredTimestamp,
                                                      [this] { TryUpdateState(); });
  }
  if (offer.CanClaim) {
    _offerFrame->ShowOffer(offer);
  } else {
    _offerFrame->ShowCooldown({});
  }
  if (offer.CanClaim && isActive) {
    _offerFrame->SetClaimText("ui.rating_booster.text.add_boost_time", {minutes});
  }
  return true;
}

Task<> LeagueRatingMultiplierOfferPopup::OnClaimed() {
  TryUpdateState();
  co_return;
}

}  // namespace client
