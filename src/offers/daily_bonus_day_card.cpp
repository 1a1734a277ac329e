#include "daily_bonus_day_card.h"

namespace client {

void DailyBonusDayCard::Initialize(const data::DailyBonusDayResponse& day, std::function<void()> claim,
                                   std::function<void()> expired) {
  constexpr float Ready = 1;
  constexpr float Opened = 2;
  _animator->Reset();  // as it may have shown another run of days
  _dayNumber->SetText(std::to_string(day.DayNum));
  _claim->SetInteractable(day.CanClaim);
  _claim->Clicked.Add(this, std::move(claim));
  if (day.Claimed) {
    _animator->Set("DefaultState", Opened);
  } else if (day.CanClaim) {
    _animator->Pull("TimerPass");
    _animator->Set("DefaultState", Ready);
  } else if (day.Timestamp) {
    _animator->Pull("TimerStart");
    _animator->Set("DefaultState", Ready);
    _timer->RunUntilTimestampSeconds(*day.Timestamp, std::move(expired));
  }
  ShowRewards(day);
}

/// A day may bring more or fewer than in another run.
void DailyBonusDayCard::ShowRewards(const data::DailyBonusDayResponse& day) const {
  const std::vector<Node*>& views = _rewards->Children();
  while (views.size() < day.Rewards.size()) {
    MakeNode(*Home(), "DailyBonusReward", *_rewards);
  }
  for (std::size_t i = 0; i < views.size(); ++i) {
    views[i]->SetActive(i < day.Rewards.size());
    if (views[i]->IsActive()) {
      views[i]->Find<ResourceRewardComponent>()->ShowShortReward(day.Rewards[i], day.CanClaim);
    }
  }
}

}  // namespace client
