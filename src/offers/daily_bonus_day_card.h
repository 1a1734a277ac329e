#pragma once

#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

/// A day with what it brings. It opens when that has been taken.
class DailyBonusDayCard : public Component {
 public:
  /// `expired` is called when the day has come.
  void Initialize(const data::DailyBonusDayResponse& day, std::function<void()> claim, std::function<void()> expired);

  void Open() const { _animator->Pull("Open"); }
  void SetInteractable(bool isInteractable) const { _claim->SetInteractable(isInteractable); }

 private:
  void ShowRewards(const data::DailyBonusDayResponse& day) const;

  Child<Animator> _animator{"animator"};
  Child<Button> _claim{"claim"};
  Child<Text> _dayNumber{"dayNumber"};
  Child<CountdownTimer> _timer{"timer"};
  Child<Node> _rewards{"rewards"};
};

}  // namespace client
