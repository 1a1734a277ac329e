#pragma once

#include "offer_popup.h"

namespace client {

/// Tickets for ads, more with each, until the next day. It stays open from one to the next.
class TicketsAdOfferPopup : public FramedOfferPopup<data::TicketsAdOfferResponse> {
 public:
  TicketsAdOfferPopup();

 private:
  bool Present() override;
  Task<> OnClaimed() override;

  Inject<TimeService> _time;
  Child<Node> _tiers{"tiers"};
};

}  // namespace client
