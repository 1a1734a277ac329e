#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class OfferHandler;
class OfferWidgetComponent;
class OffersService;
class ShopCatalogue;

/// The row of tiles that shows the available offers in the lobby. Some types of offers have no tile.
class OffersWidgetsComponent : public Component {
 public:
  OffersWidgetsComponent();

  Event<int> WidgetsCountChanged;

  int WidgetsCount() const { return _widgetCount; }

  void OnEnable() override { Rebuild(); }

 private:
  struct WidgetSource {
    OfferHandler* handler;
    const char* templateName;
  };

  void Rebuild();
  std::vector<WidgetSource> SelectSources() const;

  std::vector<OfferWidgetComponent*> ShownWidgets() const;

  /// If the same offers are already shown, updates their widgets and returns true. Does not replace the widgets,
  /// because the player may be touching one.
  bool TryReuseWidgets(const std::vector<WidgetSource>& sources) const;
  void ReplaceWidgets(const std::vector<WidgetSource>& sources) const;

  Inject<OffersService> _offers;
  Inject<ShopCatalogue> _shop;
  Child<Node> _widgetRow{"tiles"};
  int _widgetCount = 0;
};

}  // namespace client
