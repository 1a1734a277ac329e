#include "daily_bonus_popup.h"

#include "runtime/time_service.h"
#include "services/analytics/anal_service.h"

namespace client {

DailyBonusPopup::DailyBonusPopup() {
  _claim->Clicked.Add(this, [this] { Start(Claim()); });
}

bool DailyBonusPopup::Present() {
  _today = nullptr;
  for (const data::DailyBonusDayResponse& day : Offer().Days) {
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
    _days[i]->Initialize(day, claim, [this, next = day.Timestamp] { TakeBefore(next.value_or(0)); });
  }
  _claim->SetInteractable(_today);
  return true;
}

/// At the last moment. A device that has slept through it may show what is offered no more.
void DailyBonusPopup::TakeBefore(std::int64_t nextDay) {
  constexpr std::int64_t Moment = 60;
  if (_today) {
    Start(_time->ServerTimestampSeconds() - nextDay < Moment ? Claim() : Reload());
  }
}

void DailyBonusPopup::SetInteractable(bool isInteractable) {
  _claim->SetInteractable(isInteractable && _today);
  if (_today) {
    _today->SetInteractable(isInteractable);
  }
}

/// Takes the bonus before, if there is one. Where that has failed already, it stays for another time.
void DailyBonusPopup::Close() {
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
  if (GetNode().IsShown()) {
    if (_today && !HasFailed()) {
      Start(Claim());
    } else {
      Close();
    }
  }
  return HandleBackButtonResult::Block;
}

Task<> DailyBonusPopup::OnClaimed() {
  std::exchange(_today, nullptr)->Open();
  _analService->LogDailyBonusClaimed(_dayNumber);
  for (float left = _secondsAfterClaim; left > 0 && !_closesAtOnce; left -= 0.1f) {
    co_await Delay(0.1);
  }
  PopupBase::Close();
}

}  // namespace client
