/*
 * Each store platform builds on the portal one, which only loads the shop, and overrides the steps
 * where its store differs. The shop, the review dialog and the online services are optional, so
 * each is checked before use. The App Store and Google Play start their online services first and
 * load the shop after that.
 */
#include "platforms.h"

#include <stdexcept>

#include "engine/device/store_services.h"
#include "google_play_games.h"
#include "runtime/app_runtime_config.h"
#include "runtime/iitems_shop.h"

namespace client {

Task<bool> PortalPlatform::ShowRateUsDialog() {
  LogInfo("ShowRateUsDialog is not implemented for PortalPlatform");
  co_return true;
}

Task<> PortalPlatform::Initialize() {
  if (_shop) {
    co_await _shop->LoadShop();
  }
}

Task<bool> RuStorePlatform::ShowRateUsDialog() {
  const char* step = "request";
  try {
    if (!_review) {
      throw std::runtime_error("RuStore is not available on this device");
    }
    // `step` tells the catch block which call was running: if Launch throws, the log says "Failed
    // to show review dialog".
    co_await _review->Request();
    step = "show";
    co_await _review->Launch();
    co_return true;
  } catch (const std::exception& exception) {
    LogError("Failed to {0} review dialog: {1}", step, exception.what());
    co_return false;
  }
}

Task<bool> AppStorePlatform::ShowRateUsDialog() {
  throw std::logic_error("This method is not allowed on this platform");
  co_return false;  // makes this a coroutine, so that it throws only when the caller awaits it
}

Task<> AppStorePlatform::Initialize() {
  if (_onlineServices) {
    co_await _onlineServices->Initialize(_config->Profile().Name);
  }
  co_await PortalPlatform::Initialize();
}

Task<bool> GooglePlayPlatform::ShowRateUsDialog() { return _googlePlayGames->CallNativeRateUs(); }

}  // namespace client
