/*
 * Loads a store's catalogue from the server, keeps it as lists of packs, offers and subscriptions,
 * and answers lookups from them. A load runs through the refresher to Load, which hands a
 * successful response to ApplyResponse and then raises the events. GetContextShopItems asks the
 * server which packs suit a missing amount, but returns copies from the catalogue, which it
 * reloads once if a pack is unknown. Pointers from the lookups last only until the next successful
 * load replaces the lists.
 */
#include "items_shop_service.h"

#include "engine/device/store_services.h"
#include "net/rest/methods/shop_server_methods.h"
#include "net/rest/server_methods.h"
#include "util/data_pipe.h"

namespace client {

namespace {

std::vector<ResourceShopItem> MakeShopItems(const std::vector<data::ShopResourceItemResponse>& responses, bool isVip) {
  std::vector<ResourceShopItem> items;
  for (const data::ShopResourceItemResponse& response : responses) {
    items.push_back({response, isVip});
  }
  return items;
}

}  // namespace

ItemsShopService::ItemsShopService(Store store) : _store(std::move(store)), _refresher([this] { return Load(); }) {}

bool ItemsShopService::IsSignInRequired() const {
  return _store.needsBilling && (!_billing || !_billing->IsAvailable());
}

const ResourceShopItem* ItemsShopService::Find(const std::vector<ResourceShopItem>& items, std::string_view id) {
  auto found = std::ranges::find(items, id, &ResourceShopItem::Id);
  return found == items.end() ? nullptr : &*found;
}

const ResourceShopItem* ItemsShopService::FindPack(std::string_view id) const {
  // Regular packs win if an id also occurs among the offers.
  const ResourceShopItem* item = GetResourceItem(id);
  return item ? item : GetOfferItem(id);
}

/// Returns false if the request should be repeated.
Task<bool> ItemsShopService::Load() {
  auto response = co_await _serverMethods->Shop->GetShop(_store.name);
  if (!response.Success()) {
    LogError("Failed to load shop items: {0}", response.Reason());
    co_return response.IsRejected();  // a retry would be rejected, too
  }
  // The lists are replaced before the events are raised, so that handlers read the new items. A
  // failed load leaves the old ones in place.
  ApplyResponse(response.Item);
  LogInfo("NotifyShopLoaded");
  ShopLoaded.Raise();
  ShopUpdated.Raise();
  co_return true;
}

void ItemsShopService::ApplyResponse(const data::ShopResponse& response) {
  auto vip = response.VipStatusResponse.value_or(data::PlayerVipStatusResponse());  // if it is missing, not a VIP
  // Each item stores the VIP flag of this response, so a later change of status reaches the packs
  // only with the next load.
  _resources = MakeShopItems(response.ResourcesItems, vip.IsActive);
  _offers = MakeShopItems(response.OfferItems, vip.IsActive);
  _subscriptions.clear();
  for (const data::ShopSubscriptionItemResponse& item : response.VipSubscriptions) {
    _subscriptions.push_back({item});
  }
  _subscriptionsManagementUrl = response.SubscriptionsManagementUrl;
  _isLoaded = true;
  _vipStatusUpdates->AcceptData(vip);
}

Task<std::optional<ContextShop>> ItemsShopService::GetContextShopItems(data::Currency currency, std::int64_t amount) {
  auto response = co_await _serverMethods->Shop->GetContextShopItems(_store.platform, currency, amount);
  if (!response.Success()) {
    co_return std::nullopt;
  }
  const auto& proposedItems = response.Item.ShopItems;
  bool areAllLoaded = std::ranges::all_of(proposedItems, [this](const auto& item) { return FindPack(item.Id); });
  if (!areAllLoaded) {
    co_await LoadShop();
  }
  ContextShop shop{response.Item.Currency, response.Item.AmountNeeded, {}};
  for (const data::ShopResourceItemResponse& item : proposedItems) {
    // Looked up again, since the reload may have replaced the lists. If the server proposes A and
    // B and B is still unknown, only A is returned.
    if (const ResourceShopItem* loadedItem = FindPack(item.Id)) {  // unlike `item`, says whether the player is a VIP
      shop.ShopItems.push_back(*loadedItem);
    }
  }
  co_return shop;
}

}  // namespace client
