/*
 * Builds the tiles of a shop section, offers first, and in the expandable variant animates a
 * second block that holds the remaining packs. Both the animation and the immediate switch set the
 * height through SetHeight, which lays out the stage and then reports the difference to the
 * handlers of SectionHeightChanged.
 */
#include "shop_items_group_component.h"

#include "engine/scene/layout.h"
#include "engine/scene/stage.h"
#include "shop_catalogue.h"

namespace client {

void ShopItemsGroupComponent::AddTile(const ResourceShopItem& item, Node& parent) const {
  // The template has to contain a ShopItemComponent, which receives the pack.
  MakeNode(*GetScope(), _tileTemplate, parent).Find<ShopItemComponent>()->Initialize(item);
}

void ShopItemsGroupComponent::InitializeShopItems(const std::vector<ResourceShopItem>& packs,
                                                  const std::vector<ResourceShopOfferItem>& offers) {
  _tiles->DestroyChildren();
  for (const ResourceShopOfferItem& offer : offers) {
    AddTile(offer, *_tiles);
  }
  for (const ResourceShopItem& pack : packs) {
    AddTile(pack, *_tiles);
  }
}

ShopItemsGroupComponentWithExpandableBlocks::ShopItemsGroupComponentWithExpandableBlocks() {
  _expandButton->Clicked.Add(this, [this] { SetExpanded(!_isExpanded, _expandCollapseDuration); });
}

void ShopItemsGroupComponentWithExpandableBlocks::InitializeShopItems(
    const std::vector<ResourceShopItem>& packs, const std::vector<ResourceShopOfferItem>& offers) {
  std::vector<ResourceShopItem> visiblePacks;
  std::vector<ResourceShopItem> collapsedPacks;
  for (const ResourceShopItem& pack : packs) {
    std::vector<ResourceShopItem>& section = pack.ForCollapsedSection ? collapsedPacks : visiblePacks;
    section.push_back(pack);
  }
  // The qualified call runs the base version; a virtual call would recurse into this method.
  ShopItemsGroupComponent::InitializeShopItems(visiblePacks, offers);
  _collapsedTiles->DestroyChildren();
  for (const ResourceShopItem& pack : collapsedPacks) {
    AddTile(pack, *_collapsedTiles);
  }
  _collapsedTiles->SetActive(!collapsedPacks.empty());
  _expandButton->SetActive(!collapsedPacks.empty());
  // A rebuilt section starts collapsed, without an animation.
  SetExpanded(false, /*seconds=*/0);
}

void ShopItemsGroupComponentWithExpandableBlocks::SetExpanded(bool isExpanded, float seconds) {
  constexpr float CollapsedRotation = 90;
  constexpr float ExpandedRotation = 270;
  _isExpanded = isExpanded;
  _expandButton->GetNode().FindInTree<LocalizedText>()->SetText(isExpanded ? "ui.shop.button.less_variants"
                                                                           : "ui.shop.button.more_variants");
  _arrow->SetRotation(isExpanded ? ExpandedRotation : CollapsedRotation);
  // Stops a running animation, which would otherwise keep setting heights on the way to its old
  // target.
  _heightMotion.Kill();
  float height = isExpanded ? _collapsedTiles->Find<Layout>()->PreferredSize(Height) : 0;
  if (seconds > 0) {
    auto setHeight = [this](float currentHeight) { SetHeight(currentHeight); };
    // Starts from the current height, so a tap halfway through an animation reverses it without a
    // jump.
    _heightMotion = Play(AnimateValue(_collapsedTiles->Size(Height), height, seconds, setHeight, Ease::OutCubic));
  } else {
    SetHeight(height);
  }
}

void ShopItemsGroupComponentWithExpandableBlocks::SetHeight(float height) {
  float previousHeight = _collapsedTiles->Size(Height);
  _collapsedTiles->SetSize(Height, height);
  // Going from 0 to 120 and then to 300 raises 120 and 180. Collapsing raises negative values, and
  // an unchanged height raises nothing.
  if (height != previousHeight) {
    GetStage().LayOut();  // the event's handlers need the new positions
    SectionHeightChanged.Raise(height - previousHeight);
  }
}

}  // namespace client
