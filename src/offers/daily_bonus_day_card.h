#pragma once

#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

/// A card that shows the daily bonus for one day. The card opens when the player claims the bonus.
class DailyBonusDayCard : public Component {
 public:
  /// Calls `onExpired` when the countdown to the start of this day ends.
  void Initialize(const data::DailyBonusDayResponse& day, std::function<void()> onExpired);

  void Open() const { _animator->Fire("Open"); }
  Button& ClaimButton() const { return *_claimButton; }

 private:
  void ShowRewards(const data::DailyBonusDayResponse& day) const;

  Child<Animator> _animator{"animator"};
  Child<Button> _claimButton{"claim"};
  Child<Text> _dayNumber{"dayNumber"};
  Child<CountdownTimer> _timer{"timer"};
  Child<Node> _rewards{"rewards"};
};

}  // namespace client
