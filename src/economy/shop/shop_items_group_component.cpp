#include "shop_items_group_component.h"

#include "engine/scene/layout.h"
#include "engine/scene/stage.h"
#include "shop_catalogue.h"

namespace client {

void ShopItemsGroupComponent::AddTile(const ResourceShopItem& item, Node& parent) const {
  MakeNode(*Home(), _tile, parent).Find<ShopItemComponent>()->Initialize(item);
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
  _expand->Clicked.Add(this, [this] { Expand(!_isExpanded, _expandCollapseDuration); });
}

void ShopItemsGroupComponentWithExpandableBlocks::InitializeShopItems(
    const std::vector<ResourceShopItem>& packs, const std::vector<ResourceShopOfferItem>& offers) {
  std::vector<ResourceShopItem> shown;
  std::vector<ResourceShopItem> collapsed;
  for (const ResourceShopItem& pack : packs) {
    (pack.ForCollapsedSection ? collapsed : shown).push_back(pack);
  }
  ShopItemsGroupComponent::InitializeShopItems(shown, offers);
  _collapsedTiles->DestroyChildren();
  for (const ResourceShopItem& pack : collapsed) {
    AddTile(pack, *_collapsedTiles);
  }
  _collapsedTiles->SetActive(!collapsed.empty());
  _expand->SetActive(!collapsed.empty());
  Expand(false, 0);
}

void ShopItemsGroupComponentWithExpandableBlocks::Expand(bool isExpanded, float seconds) {
  constexpr float TurnOfMore = 90;
  constexpr float TurnOfLess = 270;
  _isExpanded = isExpanded;
  _expand->GetNode().FindBelow<LocalizedText>()->SetText(isExpanded ? "ui.shop.button.less_variants"
                                                                    : "ui.shop.button.more_variants");
  _arrow->SetTurn(isExpanded ? TurnOfLess : TurnOfMore);
  _growing.Kill();
  float height = isExpanded ? _collapsedTiles->Find<Layout>()->Fit(Height) : 0;
  if (seconds > 0) {
    auto grow = [this](float now) { SetHeight(now); };
    _growing = Play(Count(_collapsedTiles->Size(Height), height, seconds, grow, Ease::OutCubic));
  } else {
    SetHeight(height);
  }
}

void ShopItemsGroupComponentWithExpandableBlocks::SetHeight(float height) {
  float before = _collapsedTiles->Size(Height);
  _collapsedTiles->SetSize(Height, height);
  if (height != before) {
    GetStage().LayOut();
    SectionHeightChanged.Raise(height - before);
  }
}

}  // namespace client
