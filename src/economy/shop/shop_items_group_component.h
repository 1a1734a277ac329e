#pragma once

#include "engine/ui/controls.h"
#include "shop_item_component.h"

namespace client {

struct ResourceShopOfferItem;

/// The packs of one kind. `tile` names the template that shows one.
class ShopItemsGroupComponent : public Component {
 public:
  /// By how much it has grown.
  Event<float> SectionHeightChanged;

  /// What is offered comes first.
  virtual void InitializeShopItems(const std::vector<ResourceShopItem>& packs,
                                   const std::vector<ResourceShopOfferItem>& offers);

 protected:
  void AddTile(const ResourceShopItem& item, Node& parent) const;

  Child<Node> _tiles{"tiles"};

 private:
  Setting<std::string> _tile{"tile", "ShopItemComponent"};
};

/// Keeps some of them behind a button.
class ShopItemsGroupComponentWithExpandableBlocks : public ShopItemsGroupComponent {
 public:
  ShopItemsGroupComponentWithExpandableBlocks();

  void OnEnable() override { Expand(false, 0); }

  void InitializeShopItems(const std::vector<ResourceShopItem>& packs,
                           const std::vector<ResourceShopOfferItem>& offers) override;

 private:
  void Expand(bool isExpanded, float seconds);
  void SetHeight(float height);

  Child<Node> _collapsedTiles{"collapsedTiles"};
  Child<Button> _expand{"expand"};
  Child<Node> _arrow{"arrow"};
  Setting<float> _expandCollapseDuration{"seconds", 0.25f};
  bool _isExpanded = false;
  Motion _growing;
};

}  // namespace client
