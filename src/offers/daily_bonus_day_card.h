#pragma once

#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

/// A day of the daily bonus, with its rewards. The card opens when they are claimed.
class DailyBonusDayCard : public Component {
 public:
  /// Calls `onExpired` when the countdown to this day ends.
  void Initialize(const data::DailyBonusDayResponse& day, std::function<void()> onClaim,
                  std::function<void()> onExpired);

  void Open() const { _animator->Fire("Open"); }
  void SetInteractable(bool isInteractable) const { _claimButton->SetInteractable(isInteractable); }

 private:
  void ShowRewards(const data::DailyBonusDayResponse& day) const;

  Child<Animator> _animator{"animator"};
  Child<Button> _claimButton{"claim"};
  Child<Text> _dayNumber{"dayNumber"};
  Child<CountdownTimer> _timer{"timer"};
  Child<Node> _rewards{"rewards"};
};

}  // namespace client
