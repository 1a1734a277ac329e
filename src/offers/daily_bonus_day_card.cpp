#include "daily_bonus_day_card.h"

namespace client {

void DailyBonusDayCard::Initialize(const data::DailyBonusDayResponse& day, std::function<void()> onExpired) {
  constexpr float Unopened = 1;
  constexpr float Opened = 2;
  _animator->Reset();  // the card may be reused for another series of days
  _dayNumber->SetText(std::to_string(day.DayNum));
  _claimButton->SetInteractable(day.CanClaim);
  if (day.Claimed) {
    _animator->Set("DefaultState", Opened);
  } else if (day.CanClaim) {
    _animator->Fire("TimerPass");  // highlights the card
    _animator->Set("DefaultState", Unopened);
  } else if (day.Timestamp) {
    _animator->Fire("TimerStart");
    _animator->Set("DefaultState", Unopened);
    _timer->RunUntilTimestampSeconds(*day.Timestamp, std::move(onExpired));
  }
  ShowRewards(day);
}

/// Shows the rewards, and reuses the views from the last call. Adds views if there are too few, and hides them if there
/// are too many.
void DailyBonusDayCard::ShowRewards(const data::DailyBonusDayResponse& day) const {
  while (_rewards->Children().size() < day.Rewards.size()) {
    MakeNode(*GetScope(), "DailyBonusReward", *_rewards);
  }
  const std::vector<Node*>& views = _rewards->Children();
  for (std::size_t i = 0; i < views.size(); ++i) {
    bool hasReward = i < day.Rewards.size();
    views[i]->SetActive(hasReward);
    if (hasReward) {
      views[i]->Find<ResourceRewardComponent>()->ShowShortReward(day.Rewards[i], day.CanClaim);
    }
  }
}

}  // namespace client
