#include "shop_item_component.h"

#include "services/pictures/images_loader.h"
#include "services/texts/localization_service.h"
#include "shop_catalogue.h"

namespace client {

namespace {

std::string AmountOf(const std::vector<data::ResourceData>& resources) {
  return resources.empty() ? "" : ToSeparatedString(resources.front().Amount);
}

}  // namespace

void ShopItemComponent::Initialize(const ResourceShopItem& item) {
  ShowResources(item);
  ShowPrice(item);
  std::string_view look = _label->TryApplyGroup(item);
  _colours->ApplyItems(look.empty() ? "Common" : look);
  Start(ShowImage(item.PhotoUrl));
}

void ShopItemComponent::ShowResources(const ResourceShopItem& item) const {
  _vip->ApplyItems(item.IsVip ? "IsVIP" : "IsNotVIP");
  _bonusPercent->SetText("+" + std::to_string(item.PurchaseBonusPercent) + "%");
  _oldAmount->SetText(AmountOf(item.Resources));
  _amount->SetText(AmountOf(item.IsVip ? item.VipResources : item.Resources));
}

void ShopItemComponent::ShowPrice(const ResourceShopItem& item) const {
  auto write = [this](std::optional<std::int64_t> price) {
    return _localization->Write(GetPriceString(price, ResourceShopItem::Currency));
  };
  bool isDiscounted = item.IsDiscounted() && !item.IsVip;
  _discount->ApplyItems(isDiscounted ? "Discount" : "Common");
  _oldPrice->SetText(isDiscounted ? write(item.OldPriceInHundredths()) : "");
  _saleBadge->SetText(isDiscounted ? "-" + std::to_string(item.Discount) + "% OFF!" : "");
  _price->SetText(write(item.PriceInHundredths()));
}

Task<> ShopItemComponent::ShowImage(std::string url) {
  constexpr int Tries = 3;
  for (int i = 0; i < Tries; ++i) {
    if (co_await _image->Show([&](CancellationToken token) { return _images->Load(url, token); })) {
      co_return;
    }
    co_await NextFrame();
  }
}

}  // namespace client
