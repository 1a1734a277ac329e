/*
 * Imitates an ad network with a short delay for loading and a local view for showing. LoadSoon
 * marks a format as ready and Show uses that up, so each full-screen ad needs a load of its own.
 * The banner goes another way: it is one node, made when first shown, and stays ready.
 */
#include "test_ad_network.h"

#include "engine/device/screen.h"
#include "engine/json/enumerator.h"
#include "engine/scene/stage.h"
#include "test_ad.h"
#include "ui/framework/screens_controller.h"

namespace client {

AdInfo TestAdNetwork::InfoOf(AdFormat format) {
  return {.network = "Test", .unitId = "test", .format = std::string(json::NameOf(format))};
}

void TestAdNetwork::Initialize() {
  _isInitialized = true;
  Initialized.Raise(true);
}

Task<> TestAdNetwork::LoadSoon(AdFormat format) {
  co_await Delay(0.2);
  // The insert fails if the format is ready already, so overlapping loads raise Loaded once.
  if (_readyFormats.insert(format).second) {
    Loaded.Raise(format, InfoOf(format));
  }
}

void TestAdNetwork::Show(AdFormat format) {
  if (format == AdFormat::Banner) {
    ShowBanner();
    return;
  }
  _readyFormats.erase(format);
  auto& ad = scene::Make<TestAd>(*GetScope(), _screens->GetScreenLayer(ScreenLayer::Overlay));
  ad.Initialize(format);
  ad.Closed.Add(this, [this, format](bool isWatched) {
    if (isWatched && format == AdFormat::Rewarded) {
      RewardReceived.Raise();
    }
    // Comes after the reward, and also when the ad was closed early.
    Hidden.Raise(format);
  });
  Displayed.Raise(format, InfoOf(format));
  RevenuePaid.Raise(InfoOf(format));
}

void TestAdNetwork::ShowBanner() {
  if (!_banner) {
    _banner = &MakeNode(*GetScope(), "TestBanner", GetStageRoot(*GetScope()));
  }
}

void TestAdNetwork::HideBanner() {
  if (_banner) {
    _banner->Destroy();
  }
}

Rect TestAdNetwork::BannerRect() const {
  if (!_banner) {
    return {};
  }
  Stage& stage = _banner->GetStage();
  stage.LayOut();  // the banner may have just been created
  // A screen 1920 pixels high over a stage of 960 units gives 2 pixels per unit.
  float pixelsPerUnit = _deviceScreen ? static_cast<float>(_deviceScreen->Height()) / stage.Root().Size().y : 1;
  draw::Transform toStage = _banner->ToStage();
  Point position = toStage(Point());
  return {position.x * pixelsPerUnit, position.y * pixelsPerUnit, _banner->Size().x * pixelsPerUnit,
          _banner->Size().y * pixelsPerUnit};
}

}  // namespace client
