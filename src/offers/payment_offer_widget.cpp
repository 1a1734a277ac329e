/*
 * Draws the lobby tile of a discounted pack if the shop has the pack and the offer has time left.
 * The tile destroys itself when its timer ends.
 */
#include "payment_offer_widget.h"

#include "economy/shop/shop_catalogue.h"
#include "payment_offer.h"
#include "runtime/time_service.h"

namespace client {

bool PaymentOfferWidget::TryShowOffer() {
  const auto& offer = Offer<data::PaymentOfferResponse>();
  const ResourceShopItem* item = _shop->GetOfferItem(offer.ShopItemKey);
  if (!item) {
    LogWarning("Payment offer not found in shop, delete widget");
    return false;
  }
  // With an expiration date of 100, the tile is drawn at second 99 but not at 100.
  if (_time->ServerTimestampSeconds() >= offer.ExpirationDate) {
    LogWarning("Payment offer expired, delete widget");
    return false;
  }
  _tile->ShowOffer(offer);
  _tile->ShowTitle(FormatDiscount(*item));
  _tile->ShowNote(item->IsVip ? "+" + std::to_string(item->PurchaseBonusPercent) + "%" : "");
  _tile->ShowTimer(offer.ExpirationDate, [this] { Destroy(); });
  return true;
}

}  // namespace client
