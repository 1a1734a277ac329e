#include "tickets_ad_offer_popup.h"

#include "offers_service.h"
#include "runtime/time_service.h"
#include "tickets_ad_tier_component.h"

namespace client {

TicketsAdOfferPopup::TicketsAdOfferPopup() { _offers->OffersUpdated.Add(this, &TicketsAdOfferPopup::Redraw); }

bool TicketsAdOfferPopup::TryShowOffer() {
  const data::TicketsAdOfferResponse& offer = Offer();
  int availableTier = offer.AvailableTierIndex.value_or(static_cast<int>(offer.Tiers.size()));
  _tiers->DestroyChildren();
  for (int i = 0; i < static_cast<int>(offer.Tiers.size()); ++i) {
    using enum TicketsAdOfferTierState;
    Make<TicketsAdTierComponent>(*_tiers).Initialize(offer.Tiers[static_cast<std::size_t>(i)],
                                                     i < availableTier    ? Watched
                                                     : i == availableTier ? Claimable
                                                                          : Available,
                                                     [this] { Start(Claim()); });
  }
  if (offer.AvailableTierIndex) {
    _offerFrame->ShowOffer(offer);
    return true;
  }
  std::optional<std::int64_t> resetTime = offer.TiersResetTime;
  if (resetTime && *resetTime <= _time->ServerTimestampSeconds()) {
    resetTime.reset();  // the server has not reset the tiers yet
  }
  _offerFrame->ShowCooldown(resetTime, [this] { Start(_offers->UpdateOffers()); });
  return true;
}

Task<> TicketsAdOfferPopup::OnClaimed() {
  TryUpdateState();
  co_return;
}

}  // namespace client
