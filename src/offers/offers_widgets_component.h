#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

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
  void Rebuild();

  Inject<OffersService> _offers;
  Inject<ShopCatalogue> _shop;
  Child<Node> _tiles{"tiles"};
  int _count = 0;
};

}  // namespace client
