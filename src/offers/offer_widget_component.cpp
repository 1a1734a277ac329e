/*
 * Connects a lobby tile to its offer handler: a tap opens the popup by offer name, and a redraw
 * without anything to show removes the widget.
 */
#include "offer_widget_component.h"

#include "offers_service.h"

namespace client {

OfferWidgetComponent::OfferWidgetComponent() {
  // Reads `_handler` only on a tap, because Initialize sets it after construction.
  _tile->Clicked.Add(this, [this] { Start(_offers->ManualShowOfferPopup(_handler->OfferName())); });
}

void OfferWidgetComponent::Initialize(OfferHandler& handler) {
  _handler = &handler;
  Redraw();
}

void OfferWidgetComponent::UpdateOffersSoon() const { Start(_offers->UpdateOffersSoon()); }

void OfferWidgetComponent::Redraw() {
  if (!_handler->Offer() || !TryShowOffer()) {
    Destroy();
  }
}

}  // namespace client
