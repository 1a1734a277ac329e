#pragma once

#include "offer_handler.h"
#include "offer_tile.h"

namespace client {

class OffersService;

/// An offer in the lobby. A tap opens its popup.
class OfferWidgetComponent : public Component {
 public:
  OfferWidgetComponent();

  /// Destroys the widget if there is nothing to show.
  void Initialize(OfferHandler& handler);

  const OfferHandler& Handler() const { return *_handler; }

 protected:
  virtual bool TryShowOffer() = 0;
  void Redraw();

  /// Call this when a countdown ends, because the server then has new offers.
  void UpdateOffersSoon() const;

  /// The offer must exist and be a `Response`.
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
