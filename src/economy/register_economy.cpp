/*
 * Registers the economy's views and services, choosing some of them by the build's profile. A
 * local profile adds test ads, and the build platform picks the shop implementation and its store.
 * The rest of the game asks for interfaces such as IItemsShop or IBanner and so need not know
 * which choice was made.
 */
#include "register_economy.h"

#include "ads/advertising_service.h"
#include "ads/test_ad.h"
#include "ads/test_ad_network.h"
#include "runtime/app_runtime_config.h"
#include "shop/not_enough_resource_popup.h"
#include "shop/proxy_shop_service.h"
#include "shop/shop_navigator.h"
#include "shop/shop_tab.h"
#include "util/data_pipe.h"
#include "vip/vip_application_service.h"
#include "wallet/currency_particles_popup.h"
#include "wallet/player_resources_wallet.h"
#include "wallet/resources_reward_popup.h"

namespace client {

namespace {

void RegisterAds(Scope& scope, bool isLocal) {
  if (isLocal) {
    scope.Singleton<TestAdNetwork>().As<IAdNetwork>();
    // TestAdNetwork makes this view in Show, so the two are registered together.
    RegisterViews<TestAd>(scope);
  }
  scope.Singleton<AdvertisingService>().As<IBanner>();
}

void RegisterShop(Scope& scope, BuildPlatform platform) {
  using enum data::ShopPlatform;
  using Store = ItemsShopService::Store;
  const Store subscriptions{"cloudpayments", CloudPayments};
  // Each case registers its shop under the same two types, so users of the shop don't depend on
  // the platform. There is no default: a new platform needs a case here, or nothing provides
  // ShopCatalogue.
  switch (platform) {
    case BuildPlatform::None:
    case BuildPlatform::AndroidPortal:
      scope.Singleton<ProxyShopService>(Store{"yookassa", YooKassa}, subscriptions)
          .As<ShopCatalogue>()
          .As<IItemsShop>();
      break;
    case BuildPlatform::AndroidRustore:
      scope.Singleton<ProxyShopService>(Store{"rustore", RuStore}, subscriptions).As<ShopCatalogue>().As<IItemsShop>();
      break;
    case BuildPlatform::AndroidGooglePlay:
      scope.Singleton<ItemsShopService>(Store{.name = "google_play", .platform = GooglePlay, .needsBilling = true})
          .As<ShopCatalogue>()
          .As<IItemsShop>();
      break;
    case BuildPlatform::IosAppStore:
      scope.Singleton<ItemsShopService>(Store{"app_store", AppStore}).As<ShopCatalogue>().As<IItemsShop>();
      break;
  }
}

}  // namespace

// Templates and AppRuntimeConfig are fetched at once, so the scope must be able to provide both
// before this call.
void RegisterEconomyViews(Scope& scope) {
  scope.Get<Templates>()
      .RegisterComponents<RewardRows, ShopErrorComponent, ShopItemsGroupComponent,
                          ShopItemsGroupComponentWithExpandableBlocks, ShopLabelComponent, ShopPage, ShopTab>();
  RegisterViews<CurrencyParticlesPopup, NotEnoughResourcePopup, ResourcesRewardPopup, ShopItemComponent>(scope);
  RegisterAds(scope, scope.Get<AppRuntimeConfig>().Profile().IsLocal);
}

void RegisterEconomyServices(Scope& scope) {
  scope.Singleton<PlayerResourcesWallet>();
  scope.Singleton<DataPipe<data::PlayerVipStatusResponse>>();
  scope.Singleton<VipApplicationService>().As<IVipStatus>();
  // The platform is read here once, so the choice of shop holds for the life of the scope.
  RegisterShop(scope, scope.Get<AppRuntimeConfig>().Profile().BuildPlatform);
  scope.Singleton<ShopNavigator>().As<IShopNavigator>().As<IResourceOffer>();
}

}  // namespace client
