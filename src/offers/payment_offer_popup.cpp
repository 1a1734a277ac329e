/*
 * Shows the pack once it is found in the shop and the offer has not expired. Closing the view
 * rejects the offer, while the end of its countdown only closes the popup.
 */
#include "payment_offer_popup.h"

#include "economy/shop/shop_catalogue.h"
#include "offers_service.h"
#include "runtime/time_service.h"

namespace client {

PaymentOfferPopup::PaymentOfferPopup() {
  _offer->Closed.Add(this, [this] { Reject(); });
  _offers->OffersUpdated.Add(this, &PaymentOfferPopup::RedrawUnlessClaiming);
}

bool PaymentOfferPopup::TryShowOffer() {
  const ResourceShopItem* item = _shop->GetOfferItem(Offer().ShopItemKey);
  if (!item) {
    LogError("Not found shop item for offer: {0}", Offer().ShopItemKey);
    return false;
  }
  // With an expiration date of 100, the offer passes at second 100 and fails at 101.
  if (Offer().ExpirationDate < _time->ServerTimestampSeconds()) {
    return false;
  }
  _offer->Show(Offer(), *item, [this] { Close(); });
  return true;
}

}  // namespace client
