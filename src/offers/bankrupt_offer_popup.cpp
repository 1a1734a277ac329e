#include "bankrupt_offer_popup.h"

#include "economy/ads/advertising_service.h"
#include "offers_service.h"
#include "util/text_helper.h"

namespace client {

BankruptOfferPopup::BankruptOfferPopup() {
  _offers->OffersUpdated.Add(this, &BankruptOfferPopup::RedrawUnlessClaiming);
}

void BankruptOfferPopup::OnActivate() {
  _waitStartTime = Loop::Current().RealTime.Now();
  FramedOfferPopup::OnActivate();
}

void BankruptOfferPopup::ShowOffer() {
  _chips->SetText(GetCurrencyString(std::to_string(Offer().ChipsReward), data::Currency::Chips));
  _offerFrame->ShowOffer(Offer());
  _isAdRequired = IsAdOffer();
  UpdateClaimButton();
}

void BankruptOfferPopup::OnUpdate() {
  bool isActivated = _waitStartTime > 0;
  if (isActivated && Handler().Offer() && !IsClaiming() && !IsCompleted()) {
    UpdateClaimButton();
  }
}

Task<> BankruptOfferPopup::Claim() {
  co_await FramedOfferPopup::Claim();
  _waitStartTime = Loop::Current().RealTime.Now();
}

/// Enables the claim button when an ad has loaded. If that takes too long, enables it without an ad.
void BankruptOfferPopup::UpdateClaimButton() {
  constexpr double TimeoutSeconds = 5;
  bool hasTimedOut = Loop::Current().RealTime.Now() - _waitStartTime > TimeoutSeconds;
  bool isAdLoaded = _ads->IsRewardedAdLoaded();
  bool isAdRequired = IsAdOffer() && (isAdLoaded || !hasTimedOut);
  if (isAdRequired != _isAdRequired) {
    _isAdRequired = isAdRequired;
    _offerFrame->SetRequiresAd(isAdRequired);
  }
  bool isVipOffer = Offer().StyleType == data::StyleType::Vip;  // VIPs wait as long as others, even if they see no ad
  bool mustWait = (IsAdOffer() || isVipOffer) && !isAdLoaded && !hasTimedOut;
  _offerFrame->SetClaimInteractable(!mustWait);
}

}  // namespace client
