#include "rewarded_offer_widget.h"

namespace client {

bool RewardedOfferWidget::TryShowOffer() {
  const auto& offer = Offer<data::RewardedOfferResponse>();
  auto rewards = offer.AvailableRewards.find(offer.RewardsLeague);
  if (rewards == offer.AvailableRewards.end() || rewards->second.empty()) {
    LogError("No rewards in rewarded offer");
    return false;
  }
  _tile->ShowOffer(offer);
  _tile->ShowReward(rewards->second.front());
  if (!Handler().CanClaim() && offer.NextChargeTimestamp) {
    _tile->ShowTimer(*offer.NextChargeTimestamp, [this] { Redraw(); });
  }
  return true;
}

}  // namespace client
