#pragma once

#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class PresetsService;

/// A reward for an ad, which is greater in higher leagues.
class RewardedOfferPopup : public FramedOfferPopup<data::RewardedOfferResponse> {
 public:
  RewardedOfferPopup();

 private:
  bool Present() override;
  void DrawHint() const;
  void ToggleHint(bool isShown) const;

  Inject<draw::Fonts> _pictures;
  Inject<PresetsService> _presets;
  Child<ResourceRewardComponent> _reward{"reward"};
  Child<Button> _hint{"hint"};
  Child<Picture> _playerLeague{"playerLeague"};
  Child<Animator> _hintAnimator{"hintAnimator"};
  Child<Button> _hintPanel{"hintPanel"};
  Child<Node> _rewardsByLeague{"rewardsByLeague"};
};

}  // namespace client
