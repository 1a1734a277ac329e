#pragma once

#include "data/offers.h"
#include "engine/ui/controls.h"
#include "ui/states/states.h"
#include "ui/widgets/countdown_timer.h"
#include "ui/widgets/dialog_frame.h"

namespace client {

class AdvertisingService;

/// What is around most offers: the card, the buttons to take it or to turn it down, or when the next one comes.
class OfferFrame : public Component {
 public:
  OfferFrame();

  Event<> Claimed;
  Event<> Rejected;  // by any of the ways to close it

  /// In the look of the offer, and with the button that fits.
  void ShowOffer(const data::ClaimableOfferWithPopupResponse& offer);

  /// Shows when there will be another one, if that is known, in place of the buttons.
  void ShowWaiting(std::optional<std::int64_t> until, std::function<void()> then = {});

  /// Whether an ad has to be seen, unless that has happened.
  void SetForAd(bool isForAd);
  void SetClaimText(std::string_view key, LocalizedText::Values values = {}) { _claimText->SetText(key, values); }
  void SetInteractable(bool isInteractable);
  void SetClaimInteractable(bool isInteractable) { _claim->SetInteractable(isInteractable); }
  void ShowLoader(bool isShown) { _loader->SetActive(isShown); }
  void ShowButtons(bool areShown);
  CountdownTimer& Timer() { return *_timer; }

 private:
  Inject<AdvertisingService> _ads;
  Child<Animator> _animator{"animator"};
  Child<States> _look{"look"};
  Child<DialogFrame> _dialog{"dialog"};
  Child<Node> _offer{"offer"};
  Child<Button> _claim{"claim"};
  Child<Node> _ad{"ad"};
  Child<Button> _reject{"reject"};
  Child<Node> _waiting{"waiting"};
  Child<Node> _next{"next"};
  Child<CountdownTimer> _timer{"timer"};
  Child<Button> _ok{"ok"};
  Child<Node> _loader{"loader"};
  LocalizedText* _claimText = _claim->GetNode().FindBelow<LocalizedText>();
};

}  // namespace client
