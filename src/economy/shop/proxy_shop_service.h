/*
 * Presents two ItemsShopService objects as one catalogue. Packs, offers, the platform and the
 * context shop come from the first store, subscriptions and their management URL from the second.
 * Nothing is cached here, so the answers reflect the current state of the stores.
 */
#pragma once

#include "items_shop_service.h"

namespace client {

/// Combines two stores: one for packs of chips and tickets, and one for subscriptions.
class ProxyShopService : public Service, public ShopCatalogue {
 public:
  ProxyShopService(ItemsShopService::Store consumables, ItemsShopService::Store subscriptions);

  std::string ShopName() const override { return _consumables.ShopName() + " / " + _subscriptions.ShopName(); }
  data::ShopPlatform ItemsShopPlatform() const override { return _consumables.ItemsShopPlatform(); }
  // Both stores have to be ready: if only the packs have been loaded, the whole shop counts as
  // unavailable.
  bool IsAvailable() const override { return _consumables.IsAvailable() && _subscriptions.IsAvailable(); }
  // One store that needs a sign-in is enough to ask for it.
  bool IsSignInRequired() const override {
    return _consumables.IsSignInRequired() || _subscriptions.IsSignInRequired();
  }
  const std::string& SubscriptionsManagementUrl() const override { return _subscriptions.SubscriptionsManagementUrl(); }
  const std::vector<ResourceShopItem>& ResourcesItems() const override { return _consumables.ResourcesItems(); }
  const std::vector<SubscriptionShopItem>& VipSubscriptionItems() const override {
    return _subscriptions.VipSubscriptionItems();
  }
  const ResourceShopItem* GetResourceItem(std::string_view id) const override {
    return _consumables.GetResourceItem(id);
  }
  const ResourceShopItem* GetOfferItem(std::string_view id) const override { return _consumables.GetOfferItem(id); }

  Task<> LoadShop() override;
  // Reloads, if needed, only the store with the packs.
  Task<std::optional<ContextShop>> GetContextShopItems(data::Currency currency, std::int64_t amount) override {
    return _consumables.GetContextShopItems(currency, amount);
  }

 private:
  ItemsShopService _consumables;
  ItemsShopService _subscriptions;
};

}  // namespace client
