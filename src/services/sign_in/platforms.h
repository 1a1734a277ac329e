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

/// The platform for builds that players download from our own website.
class PortalPlatform : public Service, public IPlatform {
 public:
  IItemsShop* Shop() const override { return _shop ? &*_shop : nullptr; }

  /// Returns true without asking the player.
  Task<bool> ShowRateUsDialog() override;
  Task<> Initialize() override;

 private:
  InjectOptional<IItemsShop> _shop;
};

class RuStorePlatform : public PortalPlatform {
 public:
  Task<bool> ShowRateUsDialog() override;

 private:
  InjectOptional<device::StoreReview> _review;
};

class AppStorePlatform : public PortalPlatform {
 public:
  /// Not supported on this platform: throws when awaited.
  Task<bool> ShowRateUsDialog() override;
  Task<> Initialize() override;

 private:
  Inject<AppRuntimeConfig> _config;
  InjectOptional<device::StoreOnlineServices> _onlineServices;
};

/// Needs the same online services as the App Store, and can show a rating dialog.
class GooglePlayPlatform : public AppStorePlatform {
 public:
  Task<bool> ShowRateUsDialog() override;

 private:
  Inject<GooglePlayGames> _googlePlayGames;
};

}  // namespace client
