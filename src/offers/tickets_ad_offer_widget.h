/*
 * Shows on the offer's tile the sum of tickets from the remaining ads.
 */
#pragma once

#include "offer_widget_component.h"

namespace client {

class TicketsAdOfferWidget : public OfferWidgetComponent {
  bool TryShowOffer() override;
};

}  // namespace client
