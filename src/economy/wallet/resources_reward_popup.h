#pragma once

#include "reward_rows.h"
#include "ui/framework/popup_base.h"
#include "ui/states/states.h"
#include "ui/widgets/colored_button.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// Shows a reward. When the player collects the reward, an animation moves it to their balance.
class ResourcesRewardPopup : public PopupBase {
 public:
  ResourcesRewardPopup();

  void Initialize(const data::ResourceUpdateMessage& message);

 private:
  void Claim();

  Child<States> _look{"look"};
  Child<LocalizedText> _reason{"reason"};
  Child<RewardRows> _rewards{"rewards"};
  Child<ColoredButton> _claimButton{"claim"};
  data::ResourceUpdateMessage _message;
};

}  // namespace client
