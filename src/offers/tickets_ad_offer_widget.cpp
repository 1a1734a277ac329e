#include "tickets_ad_offer_widget.h"

#include <numeric>

#include "runtime/time_service.h"

namespace client {

bool TicketsAdOfferWidget::TryShowOffer() {
  const auto& offer = Offer<data::TicketsAdOfferResponse>();
  std::size_t firstTierIndex = static_cast<std::size_t>(std::max(offer.AvailableTierIndex.value_or(0), 0));
  auto tiers = std::span(offer.Tiers).subspan(std::min(firstTierIndex, offer.Tiers.size()));
  _tile->ShowOffer(offer);
  _tile->ShowAds(static_cast<int>(tiers.size()));
  _tile->ShowReward({data::Currency::Tickets, std::reduce(tiers.begin(), tiers.end(), std::int64_t{0})});
  if (!offer.CanClaim && offer.TiersResetTime && _time->ServerTimestampSeconds() < *offer.TiersResetTime) {
    _tile->ShowTimer(*offer.TiersResetTime, [this] {
      UpdateOffersSoon();
      Redraw();
    });
  }
  return true;
}

}  // namespace client
