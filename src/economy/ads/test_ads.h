#pragma once

#include <set>

#include "engine/core/scope.h"
#include "engine/ui/controls.h"
#include "iad_network.h"
#include "ui/widgets/localized_text.h"

namespace device {
class Screen;
}

namespace client {

/// Covers the game for some seconds. Who closes it before they are over gets no reward.
class TestAd : public Component {
 public:
  TestAd();

  Event<bool> Closed;  // with true if it was seen to its end

  void OnUpdate() override;

 private:
  bool IsOver() const { return _seconds <= 0; }

  Child<Slider> _progress{"progress"};
  Child<LocalizedText> _left{"left"};
  Child<Button> _close{"close"};
  const float _length = Setting<float>("seconds", 5);
  float _seconds = _length;  // that are left
  int _shownSeconds = 0;
};

/// The ads that a developer gets: they earn nothing, and can do all that others do.
class TestAdNetwork : public Service, public IAdNetwork {
 public:
  enum class Mood { Plays, FailsToLoad, FailsToShow, NeverComesBack };
  Mood mood = Mood::Plays;

  std::string Name() const override { return "Test"; }
  bool IsInitialized() const override { return _isInitialized; }
  void Initialize() override;
  void Load(AdFormat format) override { Start(LoadSoon(format)); }
  bool IsReady(AdFormat format) const override { return _ready.contains(format); }
  void Show(AdFormat format) override;
  void HideBanner() override;
  Rect BannerRect() const override;
  void ShowDebugger() override { LogInfo("There is nothing to debug in test ads"); }

 private:
  static AdInfo InfoOf(AdFormat format);
  Task<> LoadSoon(AdFormat format);
  void ShowBanner();

  InjectIfAny<device::Screen> _screen;
  bool _isInitialized = false;
  std::set<AdFormat> _ready;
  Ref<Node> _banner;
};

}  // namespace client
