/*
 * Chooses what the popup shows from two facts: whether an ad can be claimed, and whether a
 * multiplier is running. With neither, there is nothing to show.
 */
#include "league_rating_multiplier_offer_popup.h"

#include "runtime/time_service.h"

namespace client {

bool LeagueRatingMultiplierOfferPopup::TryShowOffer() {
  constexpr int SecondsPerMinute = 60;
  const data::LeagueRatingMultiplierOfferResponse& offer = Offer();
  // A missing timestamp means that no multiplier is running.
  bool isMultiplierActive = offer.ActiveMultiplierExpiredTimestamp &&
                            _time->ServerTimestampSeconds() < *offer.ActiveMultiplierExpiredTimestamp;
  if (!offer.CanClaim && !isMultiplierActive) {
    return false;
  }
  std::string minutes =
      offer.MultiplierDurationSeconds ? std::to_string(*offer.MultiplierDurationSeconds / SecondsPerMinute) : "";
  // The duration on offer and the countdown exclude each other.
  _minutes->SetActive(!isMultiplierActive);
  _minutes->SetTextWithLocalizedValues(minutes + " {0}", {"ui.rating_booster.caption.time_amount"});
  _multiplierExpiredTimer->SetActive(isMultiplierActive);
  if (isMultiplierActive) {
    _multiplierExpiredTimer->RunUntilTimestampSeconds(*offer.ActiveMultiplierExpiredTimestamp,
                                                      [this] { TryUpdateState(); });
  }
  // Here a multiplier must be running, so the popup only shows its countdown and an OK button.
  if (!offer.CanClaim) {
    _offerFrame->ShowOkButton();
    return true;
  }
  _offerFrame->ShowOffer(offer);
  if (isMultiplierActive) {
    // Claiming now extends the running time, so the button names the minutes to be added.
    _offerFrame->SetClaimText("ui.rating_booster.text.add_boost_time", {minutes});
  }
  return true;
}

Task<> LeagueRatingMultiplierOfferPopup::OnClaimed() {
  constexpr double DoubleClickSeconds = 0.5;
  // Comes before the delay, so that the new state appears at once.
  TryUpdateState();
  co_await Delay(DoubleClickSeconds);  // VIPs need no ad, so a double click would claim twice
}

}  // namespace client
