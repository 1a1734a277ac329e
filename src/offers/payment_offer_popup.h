#pragma once

#include "offer_popup.h"
#include "payment_offer.h"

namespace client {

class ShopCatalogue;

/// Base class for popups that show a discounted pack. These popups have no button to buy it.
class PaymentOfferPopup : public OfferPopupOf<data::PaymentOfferResponse> {
 protected:
  PaymentOfferPopup();

 private:
  bool TryShowOffer() override;
  bool ShouldReportRejection() const override { return true; }  // although this offer can't be claimed

  Inject<ShopCatalogue> _shop;
  Inject<TimeService> _time;
  Child<PaymentOffer> _offer{"offer"};
};

}  // namespace client
