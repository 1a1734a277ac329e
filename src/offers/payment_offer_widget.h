#pragma once

#include "engine/ui/controls.h"
#include "offer_widget_component.h"

namespace client {

class ShopCatalogue;

/// The lobby tile that shows a discounted pack.
class PaymentOfferWidget : public OfferWidgetComponent {
  bool TryShowOffer() override;

  Inject<ShopCatalogue> _shop;
};

}  // namespace client
