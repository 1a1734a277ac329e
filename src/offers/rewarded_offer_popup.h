#pragma once

#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class PresetsService;

/// The popup that offers a reward for watching an ad. Players in higher leagues get higher rewards.
class RewardedOfferPopup : public FramedOfferPopup<data::RewardedOfferResponse> {
 public:
  RewardedOfferPopup();

  /// Closes the list of rewards by league first, if it is open.
  HandleBackButtonResult HandleBackButton() override;

 private:
  void ShowOffer() override;
  void ShowRewardsByLeague() const;
  void ToggleHint(bool isShown) const;

  Inject<draw::Fonts> _pictures;
  Inject<PresetsService> _presets;
  Child<ResourceRewardComponent> _reward{"reward"};
  Child<Button> _hintButton{"hint"};
  Child<Picture> _playerLeagueIcon{"playerLeague"};
  Child<Animator> _hintAnimator{"hintAnimator"};
  Child<Button> _hintPanel{"hintPanel"};
  Child<Node> _rewardsByLeague{"rewardsByLeague"};
};

}  // namespace client
