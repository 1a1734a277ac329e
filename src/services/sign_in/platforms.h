#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "iplatform.h"

namespace device {
class StoreOnlineServices;
class StoreReview;
}  // namespace device

namespace client {

class AppRuntimeConfig;
class GooglePlayGames;

/// A build that players load from a page of our own.
class PortalPlatform : public Service, public IPlatform {
 public:
  IItemsShop* Shop() const override { return _shop ? &*_shop : nullptr; }
  Task<bool> ShowRateUsDialog() override;
  Task<> Initialize() override;

 private:
  InjectIfAny<IItemsShop> _shop;
};

class RuStorePlatform : public PortalPlatform {
 public:
  Task<bool> ShowRateUsDialog() override;

 private:
  InjectIfAny<device::StoreReview> _review;
};

class AppStorePlatform : public PortalPlatform {
 public:
  /// Nobody may call it: this store asks by itself.
  Task<bool> ShowRateUsDialog() override;
  Task<> Initialize() override;

 private:
  Inject<AppRuntimeConfig> _config;
  InjectIfAny<device::StoreOnlineServices> _onlineServices;
};

class GooglePlayPlatform : public AppStorePlatform {
 public:
  Task<bool> ShowRateUsDialog() override;

 private:
  Inject<GooglePlayGames> _games;
};

}  // namespace client
