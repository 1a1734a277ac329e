#pragma once

#include "offer_popup.h"

namespace client {

enum class TicketsAdOfferTierState { Watched = 0, Claimable = 1, Available = 2 };

/// Shows how many tickets the player gets for one of several ads.
class TicketsAdTierComponent : public Component {
 public:
  void Initialize(int ticketsCount, TicketsAdOfferTierState state, std::function<void()> onClick);

 private:
  Child<Animator> _animator{"animator"};
  Child<Button> _button{"button"};
  Child<Text> _ticketCount{"ticketCount"};
};

}  // namespace client
