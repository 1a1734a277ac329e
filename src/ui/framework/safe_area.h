#pragma once

#include "client.h"
#include "engine/device/screen.h"
#include "engine/scene/template.h"

namespace client {

/// The advertisement at the lower edge of the screen.
class IBanner {
 public:
  virtual ~IBanner() = default;

  Event<> BannerStateChanged;

  virtual bool IsBannerShown() const = 0;
  virtual std::optional<Rect> BannerRect() const = 0;  // in pixels
};

/// Keeps its node where one sees all of it: clear of notches and round corners, and above the banner.
///
///   <SafeArea axes="vertical">
class SafeArea : public Component {
 public:
  SafeArea();

  Event<> Changed;

  void Refresh();
  void OnEnable() override { Refresh(); }
  void OnLayout() override { Refresh(); }  // the screen may have another size

 private:
  enum class Axes { Both, Horizontal, Vertical };

  /// What is lost at each edge, as shares of the screen.
  device::Edges Compute() const;

  InjectIfAny<IBanner> _banner;
  InjectIfAny<device::Screen> _screen;
  Setting<Axes> _axes{"axes"};
  device::Edges _lost;
};

}  // namespace client
