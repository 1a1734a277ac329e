#pragma once

#include "offer_popup.h"

namespace client {

/// Chips for who comes back after a while. Any tap takes them.
class WelcomeBackOfferPopup : public FramedOfferPopup<data::WelcomeBackBonusOfferResponse> {
 private:
  bool Present() override;
  Task<> Claim() override;
  void Reject() override { Start(Claim()); }

  Child<Text> _chipsCount{"chipsCount"};
};

}  // namespace client
