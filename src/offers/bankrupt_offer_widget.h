/*
 * Presents the bankrupt offer as a tile with a chips reward.
 */
#pragma once

#include "offer_widget_component.h"

namespace client {

class BankruptOfferWidget : public OfferWidgetComponent {
  void ShowOffer() override;
};

}  // namespace client
