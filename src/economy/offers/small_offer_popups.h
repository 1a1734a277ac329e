#pragma once

#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

/// Chips for who has none left. Where an ad is asked for and none comes, they are given without one: not at once, or
/// who closes an ad too early would be better off.
class BankruptOfferPopup : public FramedOfferPopup<data::BankruptOfferResponse> {
 public:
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

/// Chips for who comes back after a while. Any tap takes them.
class WelcomeBackOfferPopup : public FramedOfferPopup<data::WelcomeBackBonusOfferResponse> {
 private:
  bool Present() override;
  Task<> Claim() override;
  void Reject() override { Start(Claim()); }

  Child<Text> _chipsCount{"chipsCount"};
};

/// More league points for some minutes. Another ad adds to them.
class LeagueRatingMultiplierOfferPopup : public FramedOfferPopup<data::LeagueRatingMultiplierOfferResponse> {
 private:
  bool Present() override;
  Task<> OnClaimed() override;

  Inject<TimeService> _time;
  Child<LocalizedText> _minutes{"minutes"};
  Child<CountdownTimer> _multiplierExpiredTimer{"multiplierExpiredTimer"};
};

/// An ad over the whole screen, and nothing else.
class InterstitialOfferPopup : public OfferPopupOf<data::ClaimableOfferWithPopupResponse> {
 public:
  void OnActivate() override;

 private:
  bool Present() override { return true; }
  Task<> ShowAd();
};

}  // namespace client
