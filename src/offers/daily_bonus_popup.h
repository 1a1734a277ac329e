#pragma once

#include "daily_bonus_day_card.h"
#include "offer_popup.h"

namespace client {

class AnalService;

/// A run of days, each of which brings something. Who closes it takes what there is.
class DailyBonusPopup : public OfferPopupOf<data::DailyBonusOfferResponse> {
 public:
  DailyBonusPopup();

  void Close() override;
  HandleBackButtonResult HandleBackButton() override;

 private:
  bool Present() override;
  void SetInteractable(bool isInteractable) override;
  bool NeedsNewConnection() const override { return false; }
  Task<> OnClaimed() override;
  void TakeBefore(std::int64_t nextDay);

  Inject<AnalService> _analService;
  Inject<TimeService> _time;
  Children<DailyBonusDayCard> _days{"days"};
  Child<Button> _claim{"claim"};
  Setting<float> _secondsAfterClaim{"secondsAfterClaim", 3};
  DailyBonusDayCard* _today = nullptr;  // none if there is nothing to claim
  int _dayNumber = 0;
  bool _closesAtOnce = false;
};

}  // namespace client
