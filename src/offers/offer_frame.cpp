#include "offer_frame.h"

#include "economy/ads/advertising_service.h"

namespace client {

OfferFrame::OfferFrame() {
  _claim->Clicked.Add(this, [this] { Claimed.Raise(); });
  for (Button* button : {&*_reject, &*_ok, &_dialog->CloseButton(), &_dialog->Background()}) {
    button->Clicked.Add(this, [this] { Rejected.Raise(); });
  }
}

void OfferFrame::ShowOffer(const data::ClaimableOfferWithPopupResponse& offer) {
  _look->ApplyItems(offer.StyleType);
  _offer->SetActive(true);
  _waiting->SetActive(false);
  SetForAd(offer.ClaimType == data::ClaimType::WatchAd);
}

void OfferFrame::ShowWaiting(std::optional<std::int64_t> until, std::function<void()> then) {
  _offer->SetActive(false);
  _waiting->SetActive(true);
  _next->SetActive(until.has_value());
  if (until) {
    _timer->RunUntilTimestampSeconds(*until, std::move(then));
  }
}

void OfferFrame::SetForAd(bool isForAd) {
  isForAd = isForAd && !_ads->IsRewardKept();
  _ad->SetActive(isForAd);
  SetClaimText(isForAd ? "ui.offer.button.watch" : "ui.modal.button.collect");
}

void OfferFrame::SetInteractable(bool isInteractable) {
  for (Button* button : {&*_claim, &*_reject, &*_ok, &_dialog->CloseButton(), &_dialog->Background()}) {
    button->SetInteractable(isInteractable);
  }
}

void OfferFrame::ShowButtons(bool areShown) {
  _animator->Set("Show", areShown);
  SetInteractable(areShown);
}

}  // namespace client
