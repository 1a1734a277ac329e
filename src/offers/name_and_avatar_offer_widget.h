#pragma once

#include "offer_widget_component.h"

namespace client {

class NameAndAvatarOfferWidget : public OfferWidgetComponent {
  bool TryShowOffer() override;
};

}  // namespace client
