#pragma once

#include "offer_handler.h"
#include "offer_tile.h"

namespace client {

class OffersService;

/// Base class for the offers in the lobby. Tapping one opens its popup.
class OfferWidgetComponent : public Component {
 public:
  OfferWidgetComponent();

  /// Shows the offer. If there is nothing to show, destroys this widget.
  void Initialize(OfferHandler& handler);

  const OfferHandler& Handler() const { return *_handler; }

 protected:
  /// Shows the offer. Widgets that may have nothing to show override TryShowOffer instead, and then return false.
  virtual void ShowOffer() {}
  virtual bool TryShowOffer() {
    ShowOffer();
    return true;
  }
  void Redraw();

  /// Reloads the offers. Call this when a countdown ends, because the server then has new ones.
  void UpdateOffersSoon() const;

  /// Returns the offer, which must exist and be of type `Response`.
  template <class Response>
  const Response& Offer() const {
    return *dynamic_cast<const OfferHandlerOf<Response>&>(*_handler).Offer();
  }

  Inject<TimeService> _time;
  Child<OfferTile> _tile{"tile"};

 private:
  Inject<OffersService> _offers;
  OfferHandler* _handler = nullptr;
};

}  // namespace client
