#include "proxy_shop_service.h"

namespace client {

ProxyShopService::ProxyShopService(ItemsShopService::Store consumables, ItemsShopService::Store subscriptions)
    : _consumables(std::move(consumables)), _subscriptions(std::move(subscriptions)) {
  _consumables.ShopLoaded.Add(this, [this] { OnLoaded(_areConsumablesLoaded); });
  _subscriptions.ShopLoaded.Add(this, [this] { OnLoaded(_areSubscriptionsLoaded); });
  for (ItemsShopService* shop : {&_consumables, &_subscriptions}) {
    shop->ShopUpdated.Add(this, [this] { ShopUpdated.Raise(); });
  }
}

void ProxyShopService::OnLoaded(bool& isLoaded) {
  isLoaded = true;
  if (_areConsumablesLoaded && _areSubscriptionsLoaded) {
    ShopLoaded.Raise();
  }
}

Task<> ProxyShopService::LoadShop() { co_await WhenAll(_consumables.LoadShop(), _subscriptions.LoadShop()); }

}  // namespace client
