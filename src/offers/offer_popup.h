#pragma once

#include "offer_frame.h"
#include "offer_handler.h"
#include "ui/framework/popup_base.h"

namespace client {

class AdvertisingService;
class OffersService;
class SocialSocketService;

/// A popup for an offer: it shows the offer as it is at that moment, and lets the player take it or turn it down. While
/// a claim runs nothing else is possible, and whatever fails leaves it as it was.
class OfferPopup : public PopupBase {
 public:
  void OnActivate() override;

  /// Turns the offer down, if the player sees it.
  HandleBackButtonResult HandleBackButton() override;

  /// Of the offer that it shows.
  virtual OfferHandler& Handler() const = 0;

 protected:
  /// Shows the offer, of which there is one. Tells whether there is anything to show.
  virtual bool Present() = 0;

  virtual void SetInteractable(bool /*isInteractable*/) {}
  virtual void ShowLoader(bool /*isShown*/) {}
  virtual bool IsForAd() const;

  /// Whether the connection over which the reward comes is made anew first, as an ad may have broken it unnoticed.
  virtual bool NeedsNewConnection() const { return true; }

  /// Whether there still is something to show.
  virtual bool IsThere() const { return Handler().IsAvailable(); }

  /// The server has agreed.
  virtual Task<> OnClaimed();

  /// Whether the server wants to know that the player does not want it.
  virtual bool IsRejectionTold() const { return Handler().CanClaim(); }

  /// Shows the offer anew, or closes if there is nothing to show any more.
  bool TryUpdateState();

  /// The same for an open popup of which something may have changed. What is being claimed stays.
  void Redraw();

  /// Loads the offers, and then does that.
  Task<> Reload();

  virtual Task<> Claim();
  Task<bool> TryClaim();
  virtual void Reject();

  /// Tells the server that the player does not want it, or has only looked at it.
  void TellRejection();

  bool IsClaiming() const { return _isClaiming; }
  bool HasFailed() const { return _hasFailed; }  // the last claim, if there was one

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
  /// An empty one if the server has taken it back.
  const Response& Offer() const {
    static const Response None;
    return _handler->Offer() ? *_handler->Offer() : None;
  }

 private:
  OfferHandlerOf<Response>* _handler = nullptr;
};

/// One with the usual frame.
template <class Response>
class FramedOfferPopup : public OfferPopupOf<Response> {
 protected:
  FramedOfferPopup() {
    _offerFrame->Claimed.Add(this, [this] { Start(this->Claim()); });
    _offerFrame->Rejected.Add(this, [this] { this->Reject(); });
  }

  void SetInteractable(bool isInteractable) override {
    _offerFrame->SetInteractable(isInteractable);
    if (this->HasFailed() && this->IsForAd()) {
      _offerFrame->SetForAd(true);  // or not any more, as one was seen
    }
  }
  void ShowLoader(bool isShown) override { _offerFrame->ShowLoader(isShown); }

  Child<OfferFrame> _offerFrame{"frame"};
};

}  // namespace client
