#pragma once

#include "data/offers.h"
#include "engine/ui/controls.h"
#include "ui/states/states.h"
#include "ui/widgets/countdown_timer.h"
#include "ui/widgets/dialog_frame.h"

namespace client {

class AdvertisingService;

/// The frame around the content of most offer popups. Below the content, it shows either buttons to claim or reject the
/// offer, or a countdown to the next offer.
class OfferFrame : public Component {
 public:
  OfferFrame();

  Event<> ClaimClicked;
  Event<> RejectClicked;  // also raised when the player taps the close button or the background

  /// Applies the offer's style, and shows the buttons to claim or reject it.
  void ShowOffer(const data::ClaimableOfferWithPopupResponse& offer);

  /// Replaces the buttons with an "OK" button.
  void ShowOkButton() { ShowCountdown(/*endTimestamp=*/{}, /*onEnd=*/{}); }

  /// Like ShowOkButton, but if `endTimestamp` is known, also shows a countdown.
  void ShowCountdown(std::optional<std::int64_t> endTimestamp, std::function<void()> onEnd);

  /// Sets whether the player has to watch an ad before claiming the offer. This is ignored if they have already watched
  /// one and not yet received the reward.
  void SetRequiresAd(bool requiresAd);
  void SetClaimText(std::string_view key, LocalizedText::Values values = {}) { _claimText->SetText(key, values); }
  void SetInteractable(bool isInteractable);
  void SetClaimInteractable(bool isInteractable) { _claimButton->SetInteractable(isInteractable); }
  void ShowLoader(bool isShown) { _loader->SetActive(isShown); }
  void HideButtons();
  void ShowAndEnableButtons();
  CountdownTimer& Timer() { return *_timer; }

 private:
  Inject<AdvertisingService> _ads;
  Child<Animator> _animator{"animator"};
  Child<States> _look{"look"};
  Child<DialogFrame> _dialog{"dialog"};
  Child<Node> _offerPanel{"offer"};
  Child<Button> _claimButton{"claim"};
  Child<Node> _adIcon{"ad"};
  Child<Button> _rejectButton{"reject"};
  Child<Node> _waitingPanel{"waiting"};
  Child<Node> _countdown{"next"};
  Child<CountdownTimer> _timer{"timer"};
  Child<Button> _okButton{"ok"};
  Child<Node> _loader{"loader"};
  LocalizedText* _claimText = _claimButton->GetNode().FindInTree<LocalizedText>();
};

}  // namespace client
