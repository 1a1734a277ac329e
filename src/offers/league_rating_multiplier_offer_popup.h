#pragma once

#include "offer_popup.h"

namespace client {

/// More league points for some minutes. Another ad adds to them.
class LeagueRatingMultiplierOfferPopup : public FramedOfferPopup<data::LeagueRatingMultiplierOfferResponse> {
 private:
  bool Present() override;
  Task<> OnClaimed() override;

  Inject<TimeService> _time;
  Child<LocalizedText> _minutes{"minutes"};
  Child<CountdownTimer> _multiplierExpiredTimer{"multiplierExpiredTimer"};
};

}  // namespace client
