#pragma once

#include "offer_popup.h"

namespace client {

enum class TicketsAdOfferTierState { Watched = 0, Claimable = 1, Available = 2 };

/// The tickets for one ad.
class TicketsAdTierComponent : public Component {
 public:
  void Initialize(int ticketsCount, TicketsAdOfferTierState state, std::function<void()> click);

 private:
  Child<Animator> _animator{"animator"};
  Child<Button> _button{"button"};
  Child<Text> _ticketsCount{"ticketsCount"};
};

/// Tickets for ads, more with each, until the next day. It stays open from one to the next.
class TicketsAdOfferPopup : public FramedOfferPopup<data::TicketsAdOfferResponse> {
 private:
  bool Present() override;
  Task<> OnClaimed() override;

  Inject<TimeService> _time;
  Child<Node> _tiers{"tiers"};
};

}  // namespace client
