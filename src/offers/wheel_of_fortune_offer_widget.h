#pragma once

#include "offer_widget_component.h"

namespace client {

class WheelOfFortuneOfferWidget : public OfferWidgetComponent {
  bool Present() override;
};

}  // namespace client
