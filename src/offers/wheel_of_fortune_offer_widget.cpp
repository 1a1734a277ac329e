#include "wheel_of_fortune_offer_widget.h"

#include "runtime/time_service.h"

namespace client {

void WheelOfFortuneOfferWidget::ShowOffer() {
  const auto& offer = Offer<data::WheelOfFortuneOfferResponse>();
  _tile->ShowOffer(offer);
  _tile->HideReward();
  if (!offer.CanClaim && _time->ServerTimestampSeconds() < offer.ChargesResetTime.value_or(0)) {
    _tile->ShowTimer(*offer.ChargesResetTime, [this] {
      UpdateOffersSoon();
      _tile->HideBadge();  // until the new offer shows what the next spin requires
    });
  }
}

}  // namespace client
