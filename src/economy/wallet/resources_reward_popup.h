#pragma once

#include "data/resources.h"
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
  void FillRows() const;
  void Claim();

  Child<States> _look{"look"};
  Child<LocalizedText> _reason{"reason"};
  Child<Node> _rewards{"rewards"};
  Child<ColoredButton> _claim{"claim"};
  Setting<int> _rewardsInRow{"rewardsInRow", 2};
  data::ResourceUpdateMessage _message;
};

}  // namespace client
