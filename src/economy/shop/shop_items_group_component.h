#pragma once

#include "engine/ui/controls.h"
#include "shop_item_component.h"

namespace client {

struct ResourceShopOfferItem;

/// A section of the shop with the packs for one currency. The setting `tile` is the template for each pack.
class ShopItemsGroupComponent : public Component {
 public:
  /// The argument is the change in height.
  Event<float> SectionHeightChanged;

  /// Packs from offers come first.
  virtual void InitializeShopItems(const std::vector<ResourceShopItem>& packs,
                                   const std::vector<ResourceShopOfferItem>& offers);

 protected:
  void AddTile(const ResourceShopItem& item, Node& parent) const;

  Child<Node> _tiles{"tiles"};

 private:
  Setting<std::string> _tileTemplate{"tile", "ShopItemComponent"};
};

/// Hides some of the packs behind a button.
class ShopItemsGroupComponentWithExpandableBlocks : public ShopItemsGroupComponent {
 public:
  ShopItemsGroupComponentWithExpandableBlocks();

  void OnEnable() override { SetExpanded(false, 0); }

  void InitializeShopItems(const std::vector<ResourceShopItem>& packs,
                           const std::vector<ResourceShopOfferItem>& offers) override;

 private:
  void SetExpanded(bool isExpanded, float seconds);
  void SetHeight(float height);

  Child<Node> _collapsedTiles{"collapsedTiles"};
  Child<Button> _expandButton{"expand"};
  Child<Node> _arrow{"arrow"};
  Setting<float> _expandCollapseDuration{"seconds", 0.25f};
  bool _isExpanded = false;
  Motion _heightMotion;
};

}  // namespace client
