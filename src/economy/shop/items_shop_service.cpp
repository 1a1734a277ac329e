#include "items_shop_service.h"

#include "engine/device/store_services.h"
#include "net/rest/methods/shop_server_methods.h"
#include "net/rest/server_methods.h"
#include "util/data_pipe.h"

namespace client {

bool ItemsShopService::IsBillingUnavailable() const {
  return _store.needsBilling && (!_billing || !_billing->IsAvailable());
}

const ResourceShopItem* ItemsShopService::Find(const std::vector<ResourceShopItem>& items, std::string_view id) {
  auto found = std::ranges::find(items, id, &ResourceShopItem::Id);
  return found == items.end() ? nullptr : &*found;
}

const ResourceShopItem* ItemsShopService::FindAny(std::string_view id) const {
  const ResourceShopItem* item = GetResourceItem(id);
  return item ? item : GetOfferItem(id);
}

Task<> ItemsShopService::LoadShop(CancellationToken token) {
  if (!_loading || _loading->IsDone()) {
    _loading = Load(token);
  }
  co_await Task<>(*_loading);
}

Task<> ItemsShopService::Load(CancellationToken token) {
  auto answer = co_await _serverMethods->Shop->GetShop(_store.name, token);
  if (!answer.Success()) {
    LogError("Failed to load shop items: {0}", answer.Reason());
    if (!answer.IsRefusal()) {
      Start(LoadLater());
    }
    co_return;
  }
  Take(answer.Item);
  LogInfo("NotifyShopLoaded");
  ShopLoaded.Raise();
  ShopUpdated.Raise();
}

/// Offers and VIP need it also if nobody opens the shop.
Task<> ItemsShopService::LoadLater() {
  constexpr double SecondsBetweenTries = 5;
  if (std::exchange(_isWaiting, true)) {
    co_return;
  }
  co_await Delay(SecondsBetweenTries);
  _isWaiting = false;
  if (!_isLoaded) {
    co_await LoadShop();
  }
}

void ItemsShopService::Take(const data::ShopResponse& response) {
  auto vip = response.VipStatusResponse.value_or(data::PlayerVipStatusResponse());
  auto convert = [&](const std::vector<data::ShopResourceItemResponse>& items) {
    std::vector<ResourceShopItem> converted;
    for (const data::ShopResourceItemResponse& item : items) {
      converted.push_back({item, vip.IsActive});
    }
    return converted;
  };
  _resources = convert(response.ResourcesItems);
  _offers = convert(response.OfferItems);
  _subscriptions.clear();
  for (const data::ShopSubscriptionItemResponse& item : response.VipSubscriptions) {
    _subscriptions.push_back({item});
  }
  _subscriptionsManagementUrl = response.SubscriptionsManagementUrl;
  _isLoaded = true;
  _vipPipe->AcceptData(vip);
}

Task<std::optional<ContextShop>> ItemsShopService::GetContextShopItems(data::Currency currency, std::int64_t amount) {
  auto answer = co_await _serverMethods->Shop->GetContextShopItems(_store.platform, currency, amount);
  if (!answer.Success()) {
    co_return std::nullopt;
  }
  const auto& proposed = answer.Item.ShopItems;
  if (std::ranges::any_of(proposed, [this](const auto& item) { return !FindAny(item.Id); })) {
    co_await LoadShop();
  }
  ContextShop shop{answer.Item.Currency, answer.Item.AmountNeeded, {}};
  for (const data::ShopResourceItemResponse& item : proposed) {
    if (const ResourceShopItem* known = FindAny(item.Id)) {
      shop.ShopItems.push_back(*known);
    }
  }
  co_return shop;
}

}  // namespace client
