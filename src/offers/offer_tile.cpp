/*
 * Fills the area below the reward with either an action label or a countdown. ShowOffer and
 * ShowTimer both set every part of that area, so a tile can switch between them in any order.
 */
#include "offer_tile.h"

namespace client {

void OfferTile::ShowOffer(const data::ClaimableOfferWithPopupResponse& offer) const {
  bool requiresAd = offer.ClaimType == data::ClaimType::WatchAd;
  _vipBadge->SetActive(offer.StyleType == data::StyleType::Vip);
  _badge->SetActive(true);
  _adIcon->SetActive(requiresAd);
  _label->SetActive(true);
  _label->SetText(requiresAd ? "ui.offer_tile.text.watch" : "ui.modal.button.collect");
  _timer->SetActive(false);
}

void OfferTile::ShowAdCount(int count) const {
  // Must run after ShowOffer, which resets the icon and label. A count of 1 keeps its text, while
  // 3 puts the number into the label.
  if (count > 1) {
    _adIcon->SetActive(false);  // the label already mentions the ads, and needs the space
    _label->SetText("ui.offer_tile.text.watch_several", {count});
  }
}

void OfferTile::ShowTimer(std::int64_t endTimestamp, std::function<void()> onEnd) const {
  _badge->SetActive(true);
  _adIcon->SetActive(false);
  _label->SetActive(false);
  _timer->SetActive(true);
  _timer->RunUntilTimestampSeconds(endTimestamp, std::move(onEnd));
}

}  // namespace client
