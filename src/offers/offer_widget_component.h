#pragma once

#include "offer_handler.h"
#include "offer_tile.h"

namespace client {

class OffersService;

/// An offer in the lobby. A tap opens its popup.
class OfferWidgetComponent : public Component {
 public:
  OfferWidgetComponent();

  /// Removes itself if there is nothing to show.
  void Initialize(OfferHandler& handler);

  const OfferHandler& Handler() const { return *_handler; }

 protected:
  virtual bool Present() = 0;
  void Redraw();

  /// The time has come at which the server offers more.
  void AskForMore() const;

  /// What the server offers.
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
