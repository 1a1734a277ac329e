#include "offer_tile.h"

namespace client {

void OfferTile::ShowOffer(const data::ClaimableOfferWithPopupResponse& offer) const {
  bool isForAd = offer.ClaimType == data::ClaimType::WatchAd;
  _vip->SetActive(offer.StyleType == data::StyleType::Vip);
  _badge->SetActive(true);
  _ad->SetActive(isForAd);
  _label->SetActive(true);
  _label->SetText(isForAd ? "ui.offer_tile.text.watch" : "ui.modal.button.collect");
  _timer->SetActive(false);
}

void OfferTile::ShowAds(int count) const {
  if (count > 1) {
    _ad->SetActive(false);  // the words say it, and need its room
    _label->SetText("ui.offer_tile.text.watch_several", {count});
  }
}

void OfferTile::ShowTimer(std::int64_t until, std::function<void()> then) const {
  _badge->SetActive(true);
  _ad->SetActive(false);
  _label->SetActive(false);
  _timer->SetActive(true);
  _timer->RunUntilTimestampSeconds(until, std::move(then));
}

}  // namespace client
