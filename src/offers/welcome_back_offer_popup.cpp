#include "welcome_back_offer_popup.h"

#include "util/text_helper.h"

namespace client {

bool WelcomeBackOfferPopup::Present() {
  _chipsCount->SetText(ToSeparatedCurrencyString(Offer().ChipsReward, data::Currency::Chips));
  _offerFrame->ShowOffer(Offer());
  return true;
}

/// Closes whether it works or not: there is no other way out.
Task<> WelcomeBackOfferPopup::Claim() {
  if (!IsClaiming()) {
    co_await FramedOfferPopup::Claim();
    Close();
  }
}

}  // namespace client
