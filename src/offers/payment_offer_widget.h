#pragma once

#include "engine/ui/controls.h"
#include "offer_widget_component.h"

namespace client {

class ShopCatalogue;

/// A pack for less than usual.
class PaymentOfferWidget : public OfferWidgetComponent {
  bool Present() override;

  Inject<ShopCatalogue> _shop;
};

}  // namespace client
