/*
 * Shows the offer without a reward, and keeps the tile visible while a multiplier runs, even if
 * nothing can be claimed.
 */
#include "league_rating_multiplier_offer_widget.h"

#include "runtime/time_service.h"

namespace client {

bool LeagueRatingMultiplierOfferWidget::TryShowOffer() {
  const auto& offer = Offer<data::LeagueRatingMultiplierOfferResponse>();
  _tile->ShowOffer(offer);
  _tile->HideReward();
  // A missing timestamp becomes 0, which counts as expired, so the dereference below always has a
  // value.
  bool isMultiplierActive = _time->ServerTimestampSeconds() < offer.ActiveMultiplierExpiredTimestamp.value_or(0);
  if (isMultiplierActive) {
    _tile->ShowTimer(*offer.ActiveMultiplierExpiredTimestamp, [this] { Redraw(); });
    return true;
  }
  return offer.CanClaim;
}

}  // namespace client
