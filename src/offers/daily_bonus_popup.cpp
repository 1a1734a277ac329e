#include "daily_bonus_popup.h"

#include "offers_service.h"
#include "runtime/time_service.h"
#include "services/analytics/anal_service.h"

namespace client {

DailyBonusPopup::DailyBonusPopup() {
  auto claim = [this] { Start(Claim()); };
  _claimButton->Clicked.Add(this, claim);
  for (DailyBonusDayCard* card : _dayCards) {
    card->ClaimButton().Clicked.Add(this, claim);
  }
  _offers->OffersUpdated.Add(this, [this] {
    auto isShownBonus = [this](const auto& day) { return day.CanClaim && day.DayNum == _claimableDay; };
    bool isOutdated = std::ranges::none_of(Offer().Days, isShownBonus);
    if (isOutdated) {
      RedrawUnlessClaiming();
    }
  });
}

bool DailyBonusPopup::TryShowOffer() {
  bool isAnyShown = false;
  _claimableCard = nullptr;
  for (const data::DailyBonusDayResponse& day : Offer().Days) {
    std::size_t index = static_cast<std::size_t>(day.DayNum) - 1;
    if (index >= _dayCards.size()) {
      LogWarning("The daily bonus has no card for day {0}", day.DayNum);
      continue;
    }
    DailyBonusDayCard* card = _dayCards[index];
    if (day.CanClaim && !_claimableCard) {
      _claimableCard = card;
      _claimableDay = day.DayNum;
    }
    card->Initialize(day, [this, startTimestamp = day.Timestamp.value_or(0)] { OnNextDayStarted(startTimestamp); });
    isAnyShown = true;
  }
  _claimButton->SetInteractable(_claimableCard);
  return isAnyShown;
}

/// When a new day begins, claims the bonus of the day that has just ended. If the device was asleep at that moment,
/// reloads the offer instead, because it may be outdated.
void DailyBonusPopup::OnNextDayStarted(std::int64_t startTimestamp) {
  constexpr std::int64_t MaxDelaySeconds = 60;
  if (!_claimableCard) {
    return;  // OffersService reloads the offers at the start of each day
  }
  bool hasJustStarted = _time->ServerTimestampSeconds() - startTimestamp < MaxDelaySeconds;
  if (hasJustStarted) {
    Start(Claim());
  } else {
    Start(Reload());
  }
}

void DailyBonusPopup::SetInteractable(bool isInteractable) {
  _claimButton->SetInteractable(isInteractable && _claimableCard);
  if (_claimableCard) {
    _claimableCard->ClaimButton().SetInteractable(isInteractable);
  }
}

/// Closing the popup also claims today's bonus, unless an earlier attempt to claim it has failed.
bool DailyBonusPopup::ShouldClaimBeforeClosing() const { return _claimableCard && !HasFailed(); }

void DailyBonusPopup::Close() {
  _isCloseRequested = true;
  if (IsClaiming()) {
    return;  // OnClaimed closes the popup; if the claim fails, it stays open
  }
  if (ShouldClaimBeforeClosing()) {
    Start(Claim());
  } else {
    PopupBase::Close();
  }
}

HandleBackButtonResult DailyBonusPopup::HandleBackButton() {
  if (GetNode().IsShown()) {
    if (ShouldClaimBeforeClosing()) {
      Start(Claim());  // unlike Close(), lets the player see the bonus before the popup closes
    } else {
      Close();
    }
  }
  return HandleBackButtonResult::Block;
}

/// Shows the claimed bonus for a moment, and then closes the popup. Closes it immediately if the player has already
/// tried to close it.
Task<> DailyBonusPopup::OnClaimed() {
  constexpr float CheckIntervalSeconds = 0.1f;
  _claimableCard->Open();
  _claimableCard = nullptr;
  _analytics->LogDailyBonusClaimed(_claimableDay);
  float secondsLeft = _secondsAfterClaim;
  while (secondsLeft > 0 && !_isCloseRequested) {
    co_await Delay(CheckIntervalSeconds);
    secondsLeft -= CheckIntervalSeconds;
  }
  PopupBase::Close();
}

}  // namespace client
