/*
 * Switches the frame of an offer popup between two exclusive panels: claim and reject buttons, or
 * an OK button with an optional countdown. Taps on any of its buttons become one of two events,
 * which the owning popup turns into a claim or a rejection.
 */
#include "offer_frame.h"

#include "economy/ads/advertising_service.h"

namespace client {

OfferFrame::OfferFrame() {
  _claimButton->Clicked.Add(this, [this] { ClaimClicked.Raise(); });
  // The OK button also raises RejectClicked, so listeners can't tell these four controls apart.
  for (Button* button : {&*_rejectButton, &*_okButton, &_dialog->CloseButton(), &_dialog->Background()}) {
    button->Clicked.Add(this, [this] { RejectClicked.Raise(); });
  }
}

void OfferFrame::ShowOffer(const data::ClaimableOfferWithPopupResponse& offer) {
  _look->ApplyItems(offer.StyleType);
  _offerPanel->SetActive(true);
  _waitingPanel->SetActive(false);
  SetRequiresAd(offer.ClaimType == data::ClaimType::WatchAd);
}

void OfferFrame::ShowCountdown(std::optional<std::int64_t> endTimestamp, std::function<void()> onEnd) {
  _offerPanel->SetActive(false);
  _waitingPanel->SetActive(true);
  _countdown->SetActive(endTimestamp.has_value());
  // Without an end time, the timer is not started and `onEnd` is dropped.
  if (endTimestamp) {
    _timer->RunUntilTimestampSeconds(*endTimestamp, std::move(onEnd));
  }
}

void OfferFrame::SetRequiresAd(bool requiresAd) {
  bool showsAd = requiresAd && !_ads->HasUnclaimedReward();
  _adIcon->SetActive(showsAd);
  // Overwrites the claim text, so a custom SetClaimText must come after this method or ShowOffer.
  SetClaimText(showsAd ? "ui.offer.button.watch" : "ui.modal.button.collect");
}

void OfferFrame::SetInteractable(bool isInteractable) {
  for (Button* button :
       {&*_claimButton, &*_rejectButton, &*_okButton, &_dialog->CloseButton(), &_dialog->Background()}) {
    button->SetInteractable(isInteractable);
  }
}

void OfferFrame::HideButtons() {
  _animator->Set("Show", false);
  SetInteractable(false);
}

void OfferFrame::ShowAndEnableButtons() {
  _animator->Set("Show", true);
  SetInteractable(true);
}

}  // namespace client
