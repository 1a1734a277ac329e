#include "welcome_back_offer_popup.h"

#include "util/text_helper.h"

namespace client {

bool WelcomeBackOfferPopup::TryShowOffer() {
  _chips->SetText(ToSeparatedCurrencyString(Offer().ChipsReward, data::Currency::Chips));
  _offerFrame->ShowOffer(Offer());
  return true;
}

/// Closes even if the claim fails, because there is no other way to close the popup.
Task<> WelcomeBackOfferPopup::Claim() {
  if (!IsClaiming()) {
    co_await FramedOfferPopup::Claim();
    Close();
  }
}

}  // namespace client
