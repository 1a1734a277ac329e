#pragma once

#include "daily_bonus_day_card.h"
#include "offer_popup.h"

namespace client {

class AnalService;

/// The popup that shows the daily bonuses for a series of days. Closing it claims today's bonus.
class DailyBonusPopup : public OfferPopupOf<data::DailyBonusOfferResponse> {
 public:
  DailyBonusPopup();

  void Close() override;
  HandleBackButtonResult HandleBackButton() override;

 private:
  bool TryShowOffer() override;
  void SetInteractable(bool isInteractable) override;
  bool ShouldReconnectBeforeClaim() const override { return false; }  // because it plays no ad
  Task<> OnClaimed() override;
  void OnNextDayStarted(std::int64_t startTimestamp);
  bool ShouldClaimBeforeClosing() const;

  Inject<AnalService> _analytics;
  Inject<TimeService> _time;
  Children<DailyBonusDayCard> _dayCards{"days"};
  Child<Button> _claimButton{"claim"};
  Setting<float> _secondsAfterClaim{"secondsAfterClaim", 3};
  DailyBonusDayCard* _claimableCard = nullptr;  // null if there is nothing to claim
  int _claimableDay = 0;                        // starts at 1
  bool _isCloseRequested = false;
};

}  // namespace client
