#pragma once

#include "offer_widget_component.h"

namespace client {

class WheelOfFortuneOfferWidget : public OfferWidgetComponent {
  bool TryShowOffer() override;
};

}  // namespace client
