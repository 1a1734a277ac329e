/*
 * Lobby widget that replaces the empty ShowOffer of its base class.
 */
#pragma once

#include "offer_widget_component.h"

namespace client {

class NameAndAvatarOfferWidget : public OfferWidgetComponent {
  void ShowOffer() override;
};

}  // namespace client
