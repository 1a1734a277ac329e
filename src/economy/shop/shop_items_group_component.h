#pragma once

#include "engine/ui/controls.h"
#include "shop_item_component.h"

namespace client {

struct ResourceShopOfferItem;

/// A section of the shop that sells packs of chips or packs of tickets. The `tile` attribute is the name of the
/// template that shows a pack.
class ShopItemsGroupComponent : public Component {
 public:
  /// Raised in each frame while the section expands or collapses. Passes the difference in height.
  Event<float> SectionHeightChanged;

  /// Shows the packs from special offers first, followed by the regular ones.
  virtual void InitializeShopItems(const std::vector<ResourceShopItem>& packs,
                                   const std::vector<ResourceShopOfferItem>& offers);

 protected:
  void AddTile(const ResourceShopItem& item, Node& parent) const;

  Child<Node> _tiles{"tiles"};

 private:
  Setting<std::string> _tileTemplate{"tile", "ShopItemComponent"};
};

/// Shows only some of the packs at first, with a button that reveals the others.
class ShopItemsGroupComponentWithExpandableBlocks : public ShopItemsGroupComponent {
 public:
  ShopItemsGroupComponentWithExpandableBlocks();

  void OnEnable() override { SetExpanded(false, /*seconds=*/0); }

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
