#pragma once

#include "offer_popup.h"

namespace client {

/// The popup that offers tickets for watching ads. Each further ad on the same day earns more tickets. The popup stays
/// open after a claim, so that the player can watch the next ad.
class TicketsAdOfferPopup : public FramedOfferPopup<data::TicketsAdOfferResponse> {
 public:
  TicketsAdOfferPopup();

 private:
  void ShowOffer() override;
  void ShowTiers(const data::TicketsAdOfferResponse& offer);
  Task<> OnClaimed() override;

  Inject<TimeService> _time;
  Child<Node> _tiers{"tiers"};
};

}  // namespace client
