/*
 * Starts the ad on activation unless the offer is already completed, and closes the popup
 * afterwards.
 */
#include "interstitial_offer_popup.h"

#include "economy/ads/advertising_service.h"

namespace client {

void InterstitialOfferPopup::OnActivate() {
  OfferPopupOf::OnActivate();
  if (!IsCompleted()) {
    Start(ShowAd());
  }
}

Task<> InterstitialOfferPopup::ShowAd() {
  if (co_await _ads->ShowInterstitialAd(Lifetime())) {
    // Not awaited, so the popup closes without waiting for the claim to finish.
    Start(Handler().ClaimOffer());
  }
  CloseSilent();
}

}  // namespace client
