#pragma once

#include "offer_popup.h"

namespace client {

/// The popup that offers a temporary multiplier for league points in return for watching an ad. More ads extend the
/// time.
class LeagueRatingMultiplierOfferPopup : public FramedOfferPopup<data::LeagueRatingMultiplierOfferResponse> {
 private:
  bool TryShowOffer() override;
  Task<> OnClaimed() override;

  Inject<TimeService> _time;
  Child<LocalizedText> _minutes{"minutes"};
  Child<CountdownTimer> _multiplierExpiredTimer{"multiplierExpiredTimer"};
};

}  // namespace client
