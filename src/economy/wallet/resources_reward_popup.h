#pragma once

#include "reward_rows.h"
#include "ui/framework/popup_base.h"
#include "ui/states/states.h"
#include "ui/widgets/colored_button.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// Shows what the player has got, and lets it fly to the rest when that is collected.
class ResourcesRewardPopup : public PopupBase {
 public:
  ResourcesRewardPopup();

  void Initialize(const data::ResourceUpdateMessage& message);

 private:
  void Claim();

  Child<States> _look{"look"};
  Child<LocalizedText> _reason{"reason"};
  Child<RewardRows> _rewards{"rewards"};
  Child<ColoredButton> _claim{"claim"};
  data::ResourceUpdateMessage _message;
};

}  // namespace client
