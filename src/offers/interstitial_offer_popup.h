#pragma once

#include "offer_popup.h"

namespace client {

/// Plays a full-screen ad. The popup itself is invisible.
class InterstitialOfferPopup : public OfferPopupOf<data::ClaimableOfferWithPopupResponse> {
 public:
  void OnActivate() override;

 private:
  Task<> ShowAd();
};

}  // namespace client
