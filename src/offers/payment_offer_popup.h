#pragma once

#include "offer_popup.h"
#include "payment_offer.h"

namespace client {

class ShopCatalogue;

/// Shows a pack for less than usual. It sells nothing.
class PaymentOfferPopup : public OfferPopupOf<data::PaymentOfferResponse> {
 protected:
  PaymentOfferPopup();

 private:
  bool Present() override;
  bool IsRejectionTold() const override { return true; }

  Inject<ShopCatalogue> _shop;
  Inject<TimeService> _time;
  Child<PaymentOffer> _offer{"offer"};
};

}  // namespace client
