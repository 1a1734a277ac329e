#pragma once

#include "offer_popup.h"

namespace client {

/// Offers to multiply league points for a few minutes in return for an ad. Watching more ads extends the time.
class LeagueRatingMultiplierOfferPopup : public FramedOfferPopup<data::LeagueRatingMultiplierOfferResponse> {
 private:
  bool TryShowOffer() override;
  Task<> OnClaimed() override;

  Inject<TimeService> _time;
  Child<LocalizedText> _minutes{"minutes"};
  Child<CountdownTimer> _multiplierExpiredTimer{"multiplierExpiredTimer"};
};

}  // namespace client
