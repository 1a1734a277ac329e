/*
 * Shows the wheel of fortune on an offer tile, without its reward.
 */
#pragma once

#include "offer_widget_component.h"

namespace client {

class WheelOfFortuneOfferWidget : public OfferWidgetComponent {
  void ShowOffer() override;
};

}  // namespace client
