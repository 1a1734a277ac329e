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

void DailyBonusDayCard::ShowRewards(const data::DailyBonusDayResponse& day) const {
  const std::vector<data::MultipliedResource>& rewards = day.Rewards;
  _rewardsCount->ApplyItems(rewards.size() == 1 ? "1Rewards" : "2Rewards");
  if (rewards.size() == 1 || rewards.size() == 2) {
    _firstReward->ShowShortReward(rewards.front(), day.CanClaim);
    _secondReward->ShowShortReward(rewards.back(), day.CanClaim);
    return;
  }
  _rewards->DestroyChildren();
  for (const data::MultipliedResource& reward : rewards) {
    MakeNode(*Home(), "DailyBonusReward", *_rewards)
        .Find<ResourceRewardComponent>()
        ->ShowShortReward(reward, day.CanClaim);
  }
}

}  // namespace client
