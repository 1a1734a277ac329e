#include "tickets_ad_offer_widget.h"

#include <numeric>

#include "runtime/time_service.h"

namespace client {

void TicketsAdOfferWidget::ShowOffer() {
  const auto& offer = Offer<data::TicketsAdOfferResponse>();
  // If no ads are left today, shows all those of the next day.
  int firstTier = offer.AvailableTierIndex.value_or(0);
  // A negative index would be an error of the server, but must not crash drop().
  auto tiersLeft = offer.Tiers | std::views::drop(std::max(firstTier, 0));
  std::int64_t ticketsLeft = std::reduce(tiersLeft.begin(), tiersLeft.end(), std::int64_t{0});
  _tile->ShowOffer(offer);
  if (offer.ClaimType == data::ClaimType::WatchAd) {  // VIPs need no ads
    _tile->ShowAdCount(static_cast<int>(tiersLeft.size()));
  }
  _tile->ShowReward({data::Currency::Tickets, ticketsLeft});
  if (!offer.CanClaim && offer.TiersResetTime && _time->ServerTimestampSeconds() < *offer.TiersResetTime) {
    _tile->ShowTimer(*offer.TiersResetTime, [this] {
      UpdateOffersSoon();
      Redraw();
    });
  }
}

}  // namespace client
