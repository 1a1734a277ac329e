#pragma once

#include "offer_frame.h"
#include "offer_handler.h"
#include "ui/framework/popup_base.h"

namespace client {

class AdvertisingService;
class OffersService;
class SocialSocketService;

/// Base class for popups that show an offer and let the player claim or reject it. Disables all controls during a
/// claim. If the claim fails, the player can try again.
class OfferPopup : public PopupBase {
 public:
  void OnActivate() override;

  /// If the popup is visible, the back button rejects the offer.
  HandleBackButtonResult HandleBackButton() override;

  virtual OfferHandler& Handler() const = 0;

 protected:
  /// Shows the offer. Popups that may have nothing to show override TryShowOffer instead, and then return false. Called
  /// only while the offer is available.
  virtual void ShowOffer() {}
  virtual bool TryShowOffer() {
    ShowOffer();
    return true;
  }

  virtual void SetInteractable(bool /*isInteractable*/) {}
  virtual void ShowLoader(bool /*isShown*/) {}
  virtual bool RequiresAd() const;

  virtual bool ShouldReconnectBeforeClaim() const { return true; }

  virtual bool IsAvailable() const { return Handler().IsAvailable(); }

  /// Called when the server accepts the claim.
  virtual Task<> OnClaimed();

  /// Whether to notify the server when the player rejects the offer.
  virtual bool ShouldReportRejection() const { return Handler().CanClaim(); }

  /// Shows the current state of the offer. If there is nothing left to show, closes the popup and returns false.
  bool TryUpdateState();

  /// Calls TryUpdateState, unless the popup is hidden or the player is claiming the offer.
  void RedrawUnlessClaiming();

  /// Reloads the offers, and then redraws the popup.
  Task<> Reload();

  virtual Task<> Claim();
  Task<bool> TryClaim();
  virtual void Reject();

  /// Notifies the server that the player has closed the popup.
  void ReportRejection();

  bool IsClaiming() const { return _isClaiming; }
  bool HasFailed() const { return _hasFailed; }  // true if the last claim has failed

  Inject<AdvertisingService> _ads;
  Inject<OffersService> _offers;

 private:
  Inject<SocialSocketService> _social;
  bool _isClaiming = false;
  bool _hasFailed = false;
};

template <class Response>
class OfferPopupOf : public OfferPopup {
 public:
  void Initialize(OfferHandlerOf<Response>* handler) { _handler = handler; }

  OfferHandlerOf<Response>& Handler() const override { return *_handler; }

 protected:
  /// Returns an empty offer if the server has withdrawn it.
  const Response& Offer() const {
    static const Response None;
    return _handler->Offer() ? *_handler->Offer() : None;
  }

 private:
  OfferHandlerOf<Response>* _handler = nullptr;
};

/// Base class for offer popups that use an OfferFrame.
template <class Response>
class FramedOfferPopup : public OfferPopupOf<Response> {
 protected:
  FramedOfferPopup() {
    _offerFrame->ClaimClicked.Add(this, [this] { Start(this->Claim()); });
    _offerFrame->RejectClicked.Add(this, [this] { this->Reject(); });
  }

  void SetInteractable(bool isInteractable) override {
    _offerFrame->SetInteractable(isInteractable);
    if (this->HasFailed() && this->RequiresAd()) {
      _offerFrame->SetRequiresAd(true);  // the player may have watched the ad, so update the button
    }
  }
  void ShowLoader(bool isShown) override { _offerFrame->ShowLoader(isShown); }

  Child<OfferFrame> _offerFrame{"frame"};
};

}  // namespace client
