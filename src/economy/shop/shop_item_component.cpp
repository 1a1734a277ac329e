/*
 * Fills a pack's tile with its amounts, price, label and picture. Initialize sets the texts and
 * looks at once and starts ShowImage, which carries on while the picture loads. The label decides
 * the tile's colours, and the item's VIP flag decides both which amount is shown and whether a
 * discount may appear.
 */
#include "shop_item_component.h"

#include "runtime/iui_controller.h"
#include "services/pictures/images_loader.h"
#include "services/texts/localization_service.h"
#include "shop_catalogue.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

namespace {

// Only the first resource is shown; an empty list gives an empty text.
std::string FormatAmount(const std::vector<data::ResourceData>& resources) {
  return resources.empty() ? "" : ToSeparatedString(resources.front().Amount);
}

}  // namespace

ShopItemComponent::ShopItemComponent() {
  _buyButton->Clicked.Add(this,
                          [this] { _uiController->EnqueueResultPopup({.Key = ResultKeys::PurchaseNotSupported}); });
}

void ShopItemComponent::Initialize(const ResourceShopItem& item) {
  ShowResources(item);
  ShowPrice(item);
  std::string_view look = _label->TryApplyGroup(item);
  _colours->ApplyItems(look.empty() ? "Common" : look);
  Start(ShowImage(item.PhotoUrl));
}

void ShopItemComponent::ShowResources(const ResourceShopItem& item) const {
  _vipLook->ApplyItems(item.IsVip ? "IsVIP" : "IsNotVIP");
  _bonusPercent->SetText("+" + std::to_string(item.PurchaseBonusPercent) + "%");
  _oldAmount->SetText(FormatAmount(item.Resources));
  _amount->SetText(FormatAmount(item.IsVip ? item.VipResources : item.Resources));
}

void ShopItemComponent::ShowPrice(const ResourceShopItem& item) const {
  auto formatPrice = [this](std::optional<std::int64_t> price) {
    return _localization->LocalizeDecimalPoint(GetPriceString(price, ResourceShopItem::Currency));
  };
  // A discount of 20 shows "-20% OFF!" and the old price; 0 and 100 don't count as discounts.
  bool shouldShowDiscount = item.IsDiscounted() && !item.IsVip;  // VIPs see their bonus instead
  _priceLook->ApplyItems(shouldShowDiscount ? "Discount" : "Common");
  _oldPrice->SetText(shouldShowDiscount ? formatPrice(item.OldPriceInMinorUnits()) : "");
  _saleBadge->SetText(shouldShowDiscount ? "-" + std::to_string(item.Discount) + "% OFF!" : "");
  // A price of 149 is passed on as 14900 minor units.
  _price->SetText(formatPrice(item.PriceInMinorUnits()));
}

// Takes the URL by value, because the coroutine may outlive the item from which it came.
Task<> ShopItemComponent::ShowImage(std::string url) {
  constexpr int MaxAttempts = 3;
  for (int i = 0; i < MaxAttempts; ++i) {
    if (co_await _image->Show([&](CancellationToken token) { return _images->Load(url, token); })) {
      co_return;
    }
    co_await NextFrame();  // not longer, because each attempt already includes retries with growing delays
  }
}

}  // namespace client
