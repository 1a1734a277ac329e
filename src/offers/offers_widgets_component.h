#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class OfferHandler;
class OfferWidgetComponent;
class OffersService;
class ShopCatalogue;

/// The tiles of all offers that have one, in a row.
class OffersWidgetsComponent : public Component {
 public:
  OffersWidgetsComponent();

  Event<int> WidgetsCountChanged;

  int WidgetsCount() const { return _count; }

  void OnEnable() override { Rebuild(); }

 private:
  struct Tile {
    OfferHandler* handler;
    const char* view;  // its template
  };

  void Rebuild();
  std::vector<Tile> Choose() const;

  std::vector<OfferWidgetComponent*> Shown() const;

  /// Tells whether the tiles that are there were of the same offers. A finger may rest on one.
  bool KeepTiles(const std::vector<Tile>& tiles) const;
  void MakeTiles(const std::vector<Tile>& tiles) const;

  Inject<OffersService> _offers;
  Inject<ShopCatalogue> _shop;
  Child<Node> _tiles{"tiles"};
  int _count = 0;
};

}  // namespace client
