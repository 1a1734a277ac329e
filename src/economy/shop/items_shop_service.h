/*
 * Declares the catalogue of a single store, which answers from lists in memory and fills them
 * through the refresher. It can sell once a response has been applied and the store's billing, if
 * it needs any, is available. The two conditions can be queried separately, so a screen can tell a
 * catalogue that isn't loaded from a store that needs a sign-in.
 */
#pragma once

#include "engine/core/scope.h"
#include "shop_catalogue.h"
#include "util/refresher.h"

namespace device {
class StoreBilling;
}

namespace client {

class ServerMethods;
template <class Model>
class DataPipe;

/// The catalogue of one store.
class ItemsShopService : public Service, public ShopCatalogue {
 public:
  struct Store {
    // Requests for the catalogue identify the store by its name, all others by its platform.
    std::string name;
    data::ShopPlatform platform = data::ShopPlatform::YooKassa;
    bool needsBilling = false;  // only sells if device::StoreBilling is available
  };
  explicit ItemsShopService(Store store);

  std::string ShopName() const override { return _store.name; }
  data::ShopPlatform ItemsShopPlatform() const override { return _store.platform; }
  // Says nothing about the number of items: a loaded catalogue without packs is available, too.
  bool IsAvailable() const override { return _isLoaded && !IsSignInRequired(); }
  bool IsSignInRequired() const override;
  const std::string& SubscriptionsManagementUrl() const override { return _subscriptionsManagementUrl; }
  const std::vector<ResourceShopItem>& ResourcesItems() const override { return _resources; }
  const std::vector<SubscriptionShopItem>& VipSubscriptionItems() const override { return _subscriptions; }
  const ResourceShopItem* GetResourceItem(std::string_view id) const override { return Find(_resources, id); }
  const ResourceShopItem* GetOfferItem(std::string_view id) const override { return Find(_offers, id); }

  Task<> LoadShop() override { return _refresher.Refresh(); }
  Task<std::optional<ContextShop>> GetContextShopItems(data::Currency currency, std::int64_t amount) override;

 private:
  static const ResourceShopItem* Find(const std::vector<ResourceShopItem>& items, std::string_view id);
  const ResourceShopItem* FindPack(std::string_view id) const;
  Task<bool> Load();
  void ApplyResponse(const data::ShopResponse& response);

  const Store _store;
  Inject<ServerMethods> _serverMethods;
  Inject<DataPipe<data::PlayerVipStatusResponse>> _vipStatusUpdates;
  // May be absent, which IsSignInRequired treats like unavailable billing, but only if the store
  // needs billing.
  InjectOptional<device::StoreBilling> _billing;
  std::vector<ResourceShopItem> _resources;
  std::vector<ResourceShopItem> _offers;
  std::vector<SubscriptionShopItem> _subscriptions;
  std::string _subscriptionsManagementUrl;
  // Set by the first successful load and not reset, so a failed reload doesn't make the shop
  // unavailable.
  bool _isLoaded = false;
  // Its callback uses `this`. As the last member, it is built after the others and destroyed
  // before them.
  Refresher _refresher;
};

}  // namespace client
