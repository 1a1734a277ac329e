#pragma once

#include "offer_popup.h"

namespace client {

/// Gives chips to players who return after a long break. Closing the popup also claims them.
class WelcomeBackOfferPopup : public FramedOfferPopup<data::WelcomeBackBonusOfferResponse> {
 private:
  bool TryShowOffer() override;
  Task<> Claim() override;
  void Reject() override { Start(Claim()); }

  Child<Text> _chips{"chips"};
};

}  // namespace client
