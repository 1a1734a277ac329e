#pragma once

#include "offer_popup.h"

namespace client {

/// An ad over the whole screen, and nothing else.
class InterstitialOfferPopup : public OfferPopupOf<data::ClaimableOfferWithPopupResponse> {
 public:
  void OnActivate() override;

 private:
  bool Present() override { return true; }
  Task<> ShowAd();
};

}  // namespace client
