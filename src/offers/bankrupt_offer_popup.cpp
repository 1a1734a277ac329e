#include "bankrupt_offer_popup.h"

#include "economy/ads/advertising_service.h"
#include "offers_service.h"
#include "util/text_helper.h"

namespace client {

BankruptOfferPopup::BankruptOfferPopup() { _offers->OffersUpdated.Add(this, &BankruptOfferPopup::Redraw); }

void BankruptOfferPopup::OnActivate() {
  _waitsSince = Loop::Current().RealTime.Now();
  FramedOfferPopup::OnActivate();
}

bool BankruptOfferPopup::Present() {
  _chips->SetText(GetCurrencyString(std::to_string(Offer().ChipsReward), data::Currency::Chips));
  _offerFrame->ShowOffer(Offer());
  _isForAd = FramedOfferPopup::IsForAd();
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
  _waitsSince = Loop::Current().RealTime.Now();
}

void BankruptOfferPopup::ShowButton() {
  constexpr double LongestWait = 5;
  bool isWaiting = Loop::Current().RealTime.Now() - _waitsSince <= LongestWait;
  bool isLoaded = _ads->IsRewardedAdLoaded();
  bool isForAd = FramedOfferPopup::IsForAd() && (isWaiting || isLoaded);
  if (std::exchange(_isForAd, isForAd) != isForAd) {
    _offerFrame->SetForAd(isForAd);
  }
  bool isSimple = Offer().ClaimType != data::ClaimType::WatchAd && Offer().StyleType != data::StyleType::Vip;
  _offerFrame->SetClaimInteractable(isSimple || isLoaded || !isWaiting);
}

}  // namespace client
