#include "welcome_back_offer_popup.h"

#include "util/text_helper.h"

namespace client {

void WelcomeBackOfferPopup::ShowOffer() {
  _chips->SetText(ToSeparatedCurrencyString(Offer().ChipsReward, data::Currency::Chips));
  _offerFrame->ShowOffer(Offer());
}

/// Claims the chips and closes the popup. Also closes it if the claim fails, because the player has no other way to
/// close it.
Task<> WelcomeBackOfferPopup::Claim() {
  if (!IsClaiming()) {
    co_await FramedOfferPopup::Claim();
    Close();
  }
}

}  // namespace client
