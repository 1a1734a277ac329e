/*
 * Offers the IAdNetwork interface without real ads: loads finish by themselves, and the outcome
 * reaches callers through the inherited events. The set of ready formats links loading, which
 * fills it, with showing a full-screen ad, which takes its entry out.
 */
#pragma once

#include <set>

#include "client.h"
#include "engine/scene/node.h"
#include "iad_network.h"

namespace device {
class Screen;
}

namespace client {

class ScreensController;

/// Fake ads for local builds.
class TestAdNetwork : public Service, public IAdNetwork {
 public:
  std::string Name() const override { return "Test"; }
  bool IsInitialized() const override { return _isInitialized; }
  void Initialize() override;
  void Load(AdFormat format) override { Start(LoadSoon(format)); }
  bool IsReady(AdFormat format) const override { return _readyFormats.contains(format); }
  void Show(AdFormat format) override;
  void HideBanner() override;
  Rect BannerRect() const override;
  void ShowDebugger() override { LogInfo("Test ads have no debugger"); }

 private:
  static AdInfo InfoOf(AdFormat format);
  Task<> LoadSoon(AdFormat format);
  void ShowBanner();

  // Without it, BannerRect takes one stage unit as one pixel.
  InjectOptional<device::Screen> _deviceScreen;
  Inject<ScreensController> _screens;
  bool _isInitialized = false;
  std::set<AdFormat> _readyFormats;
  WeakRef<Node> _banner;
};

}  // namespace client
