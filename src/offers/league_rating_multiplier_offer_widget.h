/*
 * Presents the rating multiplier offer as a tile, with a countdown while active.
 */
#pragma once

#include "offer_widget_component.h"

namespace client {

class LeagueRatingMultiplierOfferWidget : public OfferWidgetComponent {
  bool TryShowOffer() override;
};

}  // namespace client
