#include "tickets_ad_offer_popup.h"

#include "offers_service.h"
#include "runtime/time_service.h"
#include "tickets_ad_tier_component.h"

namespace client {

TicketsAdOfferPopup::TicketsAdOfferPopup() {
  _offers->OffersUpdated.Add(this, &TicketsAdOfferPopup::RedrawUnlessClaiming);
}

void TicketsAdOfferPopup::ShowTiers(const data::TicketsAdOfferResponse& offer) {
  int tierCount = static_cast<int>(offer.Tiers.size());
  int claimableTier = offer.AvailableTierIndex.value_or(tierCount);  // if there is none, all ads have been watched
  _tiers->DestroyChildren();
  for (int i = 0; i < tierCount; ++i) {
    TicketsAdOfferTierState state = TicketsAdOfferTierState::Available;  // once the ads before it have been watched
    if (i < claimableTier) {
      state = TicketsAdOfferTierState::Watched;
    } else if (i == claimableTier) {
      state = TicketsAdOfferTierState::Claimable;
    }
    int tickets = offer.Tiers[static_cast<std::size_t>(i)];
    Make<TicketsAdTierComponent>(*_tiers).Initialize(tickets, state, [this] { Start(Claim()); });
  }
}

void TicketsAdOfferPopup::ShowOffer() {
  const data::TicketsAdOfferResponse& offer = Offer();
  ShowTiers(offer);
  if (offer.AvailableTierIndex) {
    _offerFrame->ShowOffer(offer);
    return;
  }
  // An overdue countdown would end at once, and reload the offers again and again.
  bool isResetPending = offer.TiersResetTime && *offer.TiersResetTime > _time->ServerTimestampSeconds();
  _offerFrame->ShowCountdown(isResetPending ? offer.TiersResetTime : std::nullopt,
                             [this] { Start(_offers->UpdateOffers()); });
}

Task<> TicketsAdOfferPopup::OnClaimed() {
  TryUpdateState();
  co_return;
}

}  // namespace client
