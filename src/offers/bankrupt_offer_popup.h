#pragma once

#include "offer_popup.h"

namespace client {

/// Gives chips to players who have run out of them. If an ad is required but none loads within a few seconds, it is
/// waived. The wait restarts after each attempt, so that closing an ad early has no advantage.
class BankruptOfferPopup : public FramedOfferPopup<data::BankruptOfferResponse> {
 public:
  BankruptOfferPopup();

  void OnActivate() override;
  void OnUpdate() override;

 private:
  bool TryShowOffer() override;
  Task<> Claim() override;
  bool RequiresAd() const override { return _isAdRequired; }
  void UpdateClaimButton();

  Child<Text> _chips{"chips"};
  double _waitStartTime = 0;   // when the wait for an ad began
  bool _isAdRequired = false;  // as shown on the claim button
};

}  // namespace client
