/*
 * Holds the popups of the simpler offers, each of which fills its content in Present and changes
 * only the steps of claiming that differ. The bankrupt offer decides again in each update whether
 * an ad is needed, the welcome bonus closes after one attempt, the rating boost stays open and
 * refreshes, and the interstitial claims by itself after its ad.
 */
#include "small_offer_popups.h"

#include "economy/ads/advertising_service.h"
#include "runtime/time_service.h"

namespace client {

void BankruptOfferPopup::OnActivate() {
  // Set before the base class runs, so that a ShowButton called from there measures from now and
  // not from 0.
  _waitsSince = Loop::Current().RealTime.Now();
  FramedOfferPopup::OnActivate();
}

bool BankruptOfferPopup::Present() {
  _chips->SetText(GetCurrencyString(std::to_string(Offer().ChipsReward), data::Currency::Chips));
  _offerFrame->ShowOffer(Offer());
  ShowButton();
  return true;
}

void BankruptOfferPopup::OnUpdate() {
  if (_waitsSince > 0 && Handler().Offer() && !IsClaiming() && !IsCompleted()) {
    ShowButton();
  }
}

Task<> BankruptOfferPopup::Claim() {
  co_await FramedOfferPopup::Claim();
  // Starts the wait again after each attempt, so breaking off an ad does not lead straight to free
  // chips.
  _waitsSince = Loop::Current().RealTime.Now();
}

void BankruptOfferPopup::ShowButton() {
  constexpr double LongestWait = 5;
  bool isWaiting = Loop::Current().RealTime.Now() - _waitsSince <= LongestWait;
  bool isLoaded = _ads->IsRewardedAdLoaded();
  // For an offer with an ad and none loaded, the button is disabled at 3 seconds and free of ads
  // at 6. If an ad loads later, it asks for the ad again. The base class is named because the
  // override returns the result of this very line.
  bool isForAd = FramedOfferPopup::IsForAd() && (isWaiting || isLoaded);
  if (std::exchange(_isForAd, isForAd) != isForAd) {
    _offerFrame->SetForAd(isForAd);
  }
  bool isSimple = Offer().ClaimType != data::ClaimType::WatchAd && Offer().StyleType != data::StyleType::Vip;
  _offerFrame->SetClaimInteractable(isSimple || isLoaded || !isWaiting);
}

bool WelcomeBackOfferPopup::Present() {
  _chipsCount->SetText(ToSeparatedCurrencyString(Offer().ChipsReward, data::Currency::Chips));
  _offerFrame->ShowOffer(Offer());
  return true;
}

/// Closes whether it works or not: there is no other way out.
Task<> WelcomeBackOfferPopup::Claim() {
  // Further taps during a claim do nothing, or they would close the popup before it is done.
  if (!IsClaiming()) {
    co_await FramedOfferPopup::Claim();
    Close();
  }
}

bool LeagueRatingMultiplierOfferPopup::Present() {
  constexpr int Minute = 60;
  const data::LeagueRatingMultiplierOfferResponse& offer = Offer();
  bool isActive = offer.ActiveMultiplierExpiredTimestamp &&
                  _time->ServerTimestampSeconds() < *offer.ActiveMultiplierExpiredTimestamp;
  if (!offer.CanClaim && !isActive) {
    return false;
  }
  // Whole minutes only: 900 seconds give 15, and 90 give 1.
  std::string minutes =
      offer.MultiplierDurationSeconds ? std::to_string(*offer.MultiplierDurationSeconds / Minute) : "";
  _minutes->SetActive(!isActive);
  _minutes->SetTextOfKeys(minutes + " {0}", {"ui.rating_booster.caption.time_amount"});
  _multiplierExpiredTimer->SetActive(isActive);
  if (isActive) {
    _multiplierExpiredTimer->RunUntilTimestampSeconds(*offer.ActiveMultiplierExpiredTimestamp,
                                                      [this] { TryUpdateState(); });
  }
  if (offer.CanClaim) {
    _offerFrame->ShowOffer(offer);
  } else {
    _offerFrame->ShowWaiting({});
  }
  if (offer.CanClaim && isActive) {
    _offerFrame->SetClaimText("ui.rating_booster.text.add_boost_time", {minutes});
  }
  return true;
}

Task<> LeagueRatingMultiplierOfferPopup::OnClaimed() {
  TryUpdateState();
  co_return;
}

void InterstitialOfferPopup::OnActivate() {
  OfferPopupOf::OnActivate();
  if (!IsCompleted()) {
    Start(ShowAd());
  }
}

Task<> InterstitialOfferPopup::ShowAd() {
  if (co_await _ads->ShowInterstitialAd(Lifetime())) {
    // Not awaited, so the popup closes without waiting for the claim.
    Start(Handler().ClaimOffer());
  }
  CloseSilent();
}

}  // namespace client
