#include "tickets_ad_offer_widget.h"

#include <numeric>

#include "runtime/time_service.h"

namespace client {

bool TicketsAdOfferWidget::TryShowOffer() {
  const auto& offer = Offer<data::TicketsAdOfferResponse>();
  int firstTier = std::max(offer.AvailableTierIndex.value_or(0), 0);
  auto tiersLeft = offer.Tiers | std::views::drop(firstTier);
  std::int64_t ticketsLeft = std::reduce(tiersLeft.begin(), tiersLeft.end(), std::int64_t{0});
  _tile->ShowOffer(offer);
  _tile->ShowAdCount(static_cast<int>(tiersLeft.size()));
  _tile->ShowReward({data::Currency::Tickets, ticketsLeft});
  if (!offer.CanClaim && offer.TiersResetTime && _time->ServerTimestampSeconds() < *offer.TiersResetTime) {
    _tile->ShowTimer(*offer.TiersResetTime, [this] {
      UpdateOffersSoon();
      Redraw();
    });
  }
  return true;
}

}  // namespace client
