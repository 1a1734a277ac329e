#pragma once

#include "offer_popup.h"

namespace client {

/// Shows a full-screen ad and nothing else.
class InterstitialOfferPopup : public OfferPopupOf<data::ClaimableOfferWithPopupResponse> {
 public:
  void OnActivate() override;

 private:
  bool TryShowOffer() override { return true; }
  Task<> ShowAd();
};

}  // namespace client
