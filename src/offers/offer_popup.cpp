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

bool OfferPopup::IsForAd() const {
  const data::ClaimableOfferWithPopupResponse* offer = Handler().Offer();
  return offer && offer->ClaimType == data::ClaimType::WatchAd;
}

bool OfferPopup::TryUpdateState() {
  if (IsThere() && Present()) {
    return true;
  }
  CloseSilent();
  return false;
}

void OfferPopup::Redraw() {
  if (GetNode().IsShown() && !_isClaiming && !IsCompleted()) {
    TryUpdateState();
  }
}

Task<> OfferPopup::Reload() {
  co_await _offers->UpdateOffers();
  Redraw();
}

HandleBackButtonResult OfferPopup::HandleBackButton() {
  if (GetNode().IsShown()) {
    Reject();
  }
  return HandleBackButtonResult::Block;
}

/// What the server has taken back can't be turned down.
void OfferPopup::TellRejection() {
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
  if (IsRejectionTold()) {
    TellRejection();
  }
  Close();
}

Task<> OfferPopup::Claim() {
  if (!Handler().Offer()) {  // the server has taken it back
    CloseSilent();
  }
  if (IsCompleted() || std::exchange(_isClaiming, true)) {
    co_return;
  }
  SetInteractable(false);
  _hasFailed = true;
  try {
    _hasFailed = !co_await TryClaim();
    ShowLoader(false);
    if (!_hasFailed) {
      co_await OnClaimed();
    }
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
    ShowLoader(false);
  }
  _isClaiming = false;
  SetInteractable(true);
}

Task<bool> OfferPopup::TryClaim() {
  AtomicBool::Run run(Handler().IsBeingTaken);
  AdReward reward;
  if (IsForAd()) {
    reward = co_await _ads->ShowRewardedAd();
    if (!reward) {
      LogError("Fail show rewarded ad");
      co_return false;
    }
  }
  ShowLoader(true);
  if (NeedsNewConnection()) {
    constexpr double LongestWait = 10;  // after which the balances are asked for when there is a connection again
    co_await WhenAny(_social->ForceConnectUntilSuccess(Lifetime()), Delay(LongestWait));
  }
  if (!co_await Handler().ClaimOffer(std::move(reward))) {
    LogError("Fail claim rewarded offer");
    Start(_offers->UpdateOffers());  // as the answer alone may have been lost
    co_return false;
  }
  co_return true;
}

Task<> OfferPopup::OnClaimed() {
  Close();
  co_return;
}

}  // namespace client
