#include "daily_bonus_popup.h"

#include "runtime/time_service.h"
#include "services/analytics/anal_service.h"

namespace client {

DailyBonusPopup::DailyBonusPopup() {
  _claimButton->Clicked.Add(this, [this] { Start(Claim()); });
}

bool DailyBonusPopup::TryShowOffer() {
  bool isAnyShown = false;
  _todayCard = nullptr;
  for (const data::DailyBonusDayResponse& day : Offer().Days) {
    std::size_t i = static_cast<std::size_t>(day.DayNum) - 1;
    if (i >= _days.size()) {
      LogWarning("The daily bonus has no card for day {0}", day.DayNum);
      continue;
    }
    if (day.CanClaim && !_todayCard) {
      _todayCard = _days[i];
      _dayNumber = day.DayNum;
    }
    isAnyShown = true;
    auto claim = [this] { Start(Claim()); };
    _days[i]->Initialize(day, claim, [this, next = day.Timestamp] { OnNextDayStarted(next.value_or(0)); });
  }
  _claimButton->SetInteractable(_todayCard);
  return isAnyShown;
}

/// Claims today's bonus when the next day begins. If the device was asleep at that time, reloads the offer instead,
/// because it may be outdated.
void DailyBonusPopup::OnNextDayStarted(std::int64_t nextDayTimestamp) {
  constexpr std::int64_t MaxDelaySeconds = 60;
  if (_todayCard) {
    Start(_time->ServerTimestampSeconds() - nextDayTimestamp < MaxDelaySeconds ? Claim() : Reload());
  }
}

void DailyBonusPopup::SetInteractable(bool isInteractable) {
  _claimButton->SetInteractable(isInteractable && _todayCard);
  if (_todayCard) {
    _todayCard->SetInteractable(isInteractable);
  }
}

/// Claims today's bonus before closing. If an earlier claim failed, closes without claiming.
void DailyBonusPopup::Close() {
  _shouldCloseImmediately = true;
  if (IsClaiming()) {
    return;
  }
  if (_todayCard && !HasFailed()) {
    Start(Claim());
  } else {
    PopupBase::Close();
  }
}

HandleBackButtonResult DailyBonusPopup::HandleBackButton() {
  if (GetNode().IsShown()) {
    if (_todayCard && !HasFailed()) {
      Start(Claim());
    } else {
      Close();
    }
  }
  return HandleBackButtonResult::Block;
}

Task<> DailyBonusPopup::OnClaimed() {
  std::exchange(_todayCard, nullptr)->Open();
  _analService->LogDailyBonusClaimed(_dayNumber);
  for (float secondsLeft = _secondsAfterClaim; secondsLeft > 0 && !_shouldCloseImmediately; secondsLeft -= 0.1f) {
    co_await Delay(0.1);
  }
  PopupBase::Close();
}

}  // namespace client
