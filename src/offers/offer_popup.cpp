#include "offer_popup.h"

#include "economy/ads/advertising_service.h"
#include "net/hubs/social_socket_service.h"
#include "offers_service.h"

namespace client {

void OfferPopup::OnActivate() {
  if (TryUpdateState()) {
    PopupBase::OnActivate();
  }
}

bool OfferPopup::RequiresAd() const {
  const data::ClaimableOfferWithPopupResponse* offer = Handler().Offer();
  return offer && offer->ClaimType == data::ClaimType::WatchAd;
}

bool OfferPopup::TryUpdateState() {
  if (IsAvailable() && TryShowOffer()) {
    return true;
  }
  CloseSilent();
  return false;
}

void OfferPopup::RedrawUnlessClaiming() {
  if (GetNode().IsShown() && !_isClaiming && !IsCompleted()) {
    TryUpdateState();
  }
}

Task<> OfferPopup::Reload() {
  co_await _offers->UpdateOffers();
  RedrawUnlessClaiming();
}

HandleBackButtonResult OfferPopup::HandleBackButton() {
  if (GetNode().IsShown()) {
    Reject();
  }
  return HandleBackButtonResult::Block;
}

/// Closing a popup that the player has opened does not count as a rejection.
void OfferPopup::ReportRejection() {
  if (!Handler().Offer()) {
    return;
  }
  if (Handler().ManualOpen) {
    Handler().MarkOfferAsSeen();
  } else {
    Handler().RejectOffer();
  }
}

void OfferPopup::Reject() {
  if (_isClaiming || IsCompleted()) {
    return;
  }
  if (ShouldReportRejection()) {
    ReportRejection();
  }
  Close();
}

Task<> OfferPopup::Claim() {
  if (!Handler().Offer()) {  // the server has withdrawn the offer
    CloseSilent();
    co_return;
  }
  if (_isClaiming || IsCompleted()) {
    co_return;
  }
  _isClaiming = true;
  SetInteractable(false);
  _hasFailed = true;  // until TryClaim has succeeded
  try {
    _hasFailed = !co_await TryClaim();
    ShowLoader(false);
    if (!_hasFailed) {
      co_await OnClaimed();
    }
  } catch (const std::exception&) {
    LogException(std::current_exception());
    ShowLoader(false);
  }
  _isClaiming = false;
  SetInteractable(true);  // also after a success, because some popups stay open for the next claim
}

Task<bool> OfferPopup::TryClaim() {
  AtomicBool::Guard guard(Handler().IsBeingClaimed);  // delays reloads of the offers
  AdReward reward;
  if (RequiresAd()) {
    reward = co_await _ads->ShowRewardedAd();
    if (!reward) {
      LogError("Fail show rewarded ad");
      co_return false;
    }
  }
  ShowLoader(true);
  if (ShouldReconnectBeforeClaim()) {
    // The reward arrives over this connection, which may have silently dropped during an ad. If this times out, the
    // displayed balance is updated after the next reconnect.
    constexpr double MaxWaitSeconds = 10;
    co_await WhenAny(_social->ForceConnectUntilSuccess(Lifetime()), Delay(MaxWaitSeconds));
  }
  if (!co_await Handler().ClaimOffer(std::move(reward))) {
    LogError("Fail claim rewarded offer");
    Start(_offers->UpdateOffers());  // the claim may have succeeded, even if its response was lost
    co_return false;
  }
  co_return true;
}

Task<> OfferPopup::OnClaimed() {
  Close();
  co_return;
}

}  // namespace client
