#pragma once

#include "offer_popup.h"

namespace client {

/// Chips for who has none left. Where an ad is asked for and none comes, they are given without one: not at once, or
/// who closes an ad too early would be better off.
class BankruptOfferPopup : public FramedOfferPopup<data::BankruptOfferResponse> {
 public:
  BankruptOfferPopup();

  void OnActivate() override;
  void OnUpdate() override;

 private:
  bool Present() override;
  Task<> Claim() override;
  bool IsForAd() const override { return _isForAd; }
  void ShowButton();

  Child<Text> _chips{"chips"};
  double _waitsSince = 0;  // for an ad
  bool _isForAd = false;
};

}  // namespace client
