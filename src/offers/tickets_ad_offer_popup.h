#pragma once

#include "offer_popup.h"

namespace client {

/// Offers tickets for watching ads. Their number grows with each ad, and is reset on the next day. Stays open after a
/// claim.
class TicketsAdOfferPopup : public FramedOfferPopup<data::TicketsAdOfferResponse> {
 public:
  TicketsAdOfferPopup();

 private:
  bool TryShowOffer() override;
  void ShowTiers(const data::TicketsAdOfferResponse& offer);
  Task<> OnClaimed() override;

  Inject<TimeService> _time;
  Child<Node> _tiers{"tiers"};
};

}  // namespace client
