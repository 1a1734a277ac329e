#pragma once

#include "offer_popup.h"

namespace client {

/// The popup that offers free chips to players who have run out of them. If an ad is required but none loads within a
/// few seconds, players get the chips without an ad. The wait restarts after each ad, so that players can't get the
/// chips by closing an ad early.
class BankruptOfferPopup : public FramedOfferPopup<data::BankruptOfferResponse> {
 public:
  BankruptOfferPopup();

  void OnActivate() override;
  void OnUpdate() override;

 private:
  void ShowOffer() override;
  Task<> Claim() override;
  bool RequiresAd() const override { return _isAdRequired; }
  bool IsAdOffer() const { return Offer().ClaimType == data::ClaimType::WatchAd; }
  void UpdateClaimButton();

  Child<Text> _chips{"chips"};
  double _waitStartTime = 0;   // when the wait for an ad began
  bool _isAdRequired = false;  // whether the claim button says that an ad will play
};

}  // namespace client
