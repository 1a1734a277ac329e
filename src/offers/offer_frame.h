#pragma once

#include "data/offers.h"
#include "engine/ui/controls.h"
#include "ui/states/states.h"
#include "ui/widgets/countdown_timer.h"
#include "ui/widgets/dialog_frame.h"

namespace client {

class AdvertisingService;

/// The frame of most offers: a card, and below it either the buttons to claim or reject the offer, or a countdown to
/// the next one.
class OfferFrame : public Component {
 public:
  OfferFrame();

  Event<> Claimed;
  Event<> Rejected;  // also raised by the close button and the background

  /// Applies the style of the offer and shows the buttons.
  void ShowOffer(const data::ClaimableOfferWithPopupResponse& offer);

  /// Replaces the buttons with a countdown to the next offer, if its time is known.
  void ShowCooldown(std::optional<std::int64_t> endTimestamp, std::function<void()> onEnd = {});

  /// Shows whether the claim button plays an ad first. It never does while the player has an unclaimed ad reward.
  void SetRequiresAd(bool requiresAd);
  void SetClaimText(std::string_view key, LocalizedText::Values values = {}) { _claimText->SetText(key, values); }
  void SetInteractable(bool isInteractable);
  void SetClaimInteractable(bool isInteractable) { _claimButton->SetInteractable(isInteractable); }
  void ShowLoader(bool isShown) { _loader->SetActive(isShown); }
  void ShowButtons(bool isShown);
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
  Child<Node> _cooldownPanel{"waiting"};
  Child<Node> _countdown{"next"};
  Child<CountdownTimer> _timer{"timer"};
  Child<Button> _okButton{"ok"};
  Child<Node> _loader{"loader"};
  LocalizedText* _claimText = _claimButton->GetNode().FindDescendant<LocalizedText>();
};

}  // namespace client
