/*
 * Shows one card for each day of the bonus and lets the player claim the day that is due. Present
 * fills the cards and keeps the claimable one in _today, which then decides what the buttons, the
 * back button and Close do. A successful claim ends in OnClaimed, which clears _today, waits a
 * moment and closes the popup.
 */
#include "daily_bonus_popup.h"

#include "services/analytics/anal_service.h"

namespace client {

void DailyBonusDayCard::Initialize(const data::DailyBonusDayResponse& day, std::function<void()> claim,
                                   std::function<void()> expired) {
  constexpr float Ready = 1;
  constexpr float Opened = 2;
  _dayNumber->SetText(std::to_string(day.DayNum));
  _claim->Clicked.Add(this, std::move(claim));
  if (day.Claimed) {
    _animator->Set("DefaultState", Opened);
  } else if (day.CanClaim) {
    _claim->SetInteractable(true);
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
  // With a single reward, front and back are the same element, so both slots are filled alike.
  // Other counts get a freshly built list.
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

DailyBonusPopup::DailyBonusPopup() {
  _claim->Clicked.Add(this, [this] { Start(Claim()); });
}

bool DailyBonusPopup::Present() {
  for (const data::DailyBonusDayResponse& day : Offer().Days) {
    // Days count from 1. A DayNum of 0 wraps to a huge index, which the range check below catches.
    std::size_t i = static_cast<std::size_t>(day.DayNum - 1);
    if (i >= _days.size()) {
      LogWarning("The daily bonus has no card for day {0}", day.DayNum);
      continue;
    }
    if (day.CanClaim && !_today) {
      _today = _days[i];
      _dayNumber = day.DayNum;
    }
    auto claim = [this] { Start(Claim()); };
    _days[i]->Initialize(day, claim, [this, claim] {
      // A timer can run out when there is nothing to claim, so _today is checked at that moment.
      if (_today) {
        claim();
      }
    });
  }
  _claim->SetInteractable(_today);
  return true;
}

void DailyBonusPopup::SetInteractable(bool isInteractable) {
  _claim->SetInteractable(isInteractable && _today);
  if (_today) {
    _today->SetInteractable(isInteractable);
  }
}

/// Takes the bonus before, if there is one. Where that has failed already, it stays for another time.
void DailyBonusPopup::Close() {
  // Also cuts short the wait in OnClaimed, which closes the popup if a claim is still running now.
  _closesAtOnce = true;
  if (IsClaiming()) {
    return;
  }
  if (_today && !HasFailed()) {
    Start(Claim());
  } else {
    PopupBase::Close();
  }
}

HandleBackButtonResult DailyBonusPopup::HandleBackButton() {
  if (GetNode().IsShown() && _today) {
    if (HasFailed()) {
      Close();
    } else {
      Start(Claim());
    }
  }
  return HandleBackButtonResult::Block;
}

Task<> DailyBonusPopup::OnClaimed() {
  // Cleared before the wait, so that nothing tries to claim the same day again.
  std::exchange(_today, nullptr)->Open();
  _analService->LogDailyBonusClaimed(_dayNumber);
  // Waits in steps of 0.1 seconds to notice a Close in between.
  for (float left = _secondsAfterClaim; left > 0 && !_closesAtOnce; left -= 0.1f) {
    co_await Delay(0.1);
  }
  PopupBase::Close();
}

}  // namespace client
