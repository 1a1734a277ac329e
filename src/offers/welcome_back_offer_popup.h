#pragma once

#include "offer_popup.h"

namespace client {

/// The popup that gives free chips to players who return after a long break. Closing it also claims the chips.
class WelcomeBackOfferPopup : public FramedOfferPopup<data::WelcomeBackBonusOfferResponse> {
 private:
  void ShowOffer() override;
  Task<> Claim() override;
  void Reject() override { Start(Claim()); }

  Child<Text> _chips{"chips"};
};

}  // namespace client
