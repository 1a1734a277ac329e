/*
 * Fills one tier of the tickets popup and makes only the claimable one react to taps. `Initialize`
 * adds a click handler without removing an earlier one, so the popup makes new components for each
 * redraw.
 */
#include "tickets_ad_tier_component.h"

#include "util/text_helper.h"

namespace client {

void TicketsAdTierComponent::Initialize(int ticketsCount, TicketsAdOfferTierState state,
                                        std::function<void()> onClick) {
  _ticketCount->SetText(GetCurrencyString(std::to_string(ticketsCount), data::Currency::Tickets));
  // The enum's number goes straight to the animator, so `Claimable` sets 1. Renumbering the enum
  // would change the look.
  _animator->Set("State", static_cast<float>(state));
  _button->SetInteractable(state == TicketsAdOfferTierState::Claimable);
  _button->Clicked.Add(this, std::move(onClick));
}

}  // namespace client
