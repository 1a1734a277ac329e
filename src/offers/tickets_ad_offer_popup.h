#pragma once

#include "offer_popup.h"

namespace client {

/// Offers tickets for watching ads. Each ad gives more than the last, until the next day. Stays open after a claim.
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
