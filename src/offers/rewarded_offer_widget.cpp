/*
 * Draws the lobby tile of the offer that rewards watching an ad. While the offer can't be claimed,
 * a timer runs and redraws the tile when it ends.
 */
#include "rewarded_offer_widget.h"

namespace client {

bool RewardedOfferWidget::TryShowOffer() {
  const auto& offer = Offer<data::RewardedOfferResponse>();
  const data::ResourceData* reward = offer.FindReward();
  if (!reward) {
    LogError("No rewards in rewarded offer");
    return false;  // the tile would have little else to show
  }
  _tile->ShowOffer(offer);
  _tile->ShowReward(*reward);
  // The time is optional, so it is checked before it is read.
  if (!Handler().CanClaim() && offer.NextChargeTimestamp) {
    _tile->ShowTimer(*offer.NextChargeTimestamp, [this] { Redraw(); });
  }
  return true;
}

}  // namespace client
