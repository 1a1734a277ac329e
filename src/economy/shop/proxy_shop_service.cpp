/*
 * Forwards the events of two stores as those of one catalogue, and loads both stores together.
 */
#include "proxy_shop_service.h"

namespace client {

ProxyShopService::ProxyShopService(ItemsShopService::Store consumables, ItemsShopService::Store subscriptions)
    : _consumables(std::move(consumables)), _subscriptions(std::move(subscriptions)) {
  for (ItemsShopService* shop : {&_consumables, &_subscriptions}) {
    shop->ShopLoaded.Add(this, [this] {
      if (IsAvailable()) {  // both have been loaded
        ShopLoaded.Raise();
      }
    });
    // One store is enough, because its old item pointers are already invalid.
    shop->ShopUpdated.Add(this, [this] { ShopUpdated.Raise(); });
  }
}

Task<> ProxyShopService::LoadShop() { co_await WhenAll(_consumables.LoadShop(), _subscriptions.LoadShop()); }

}  // namespace client
