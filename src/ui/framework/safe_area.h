#pragma once

#include "client.h"
#include "engine/device/screen.h"
#include "engine/scene/template.h"

namespace client {

/// The ad banner at the bottom of the screen.
class IBanner {
 public:
  virtual ~IBanner() = default;

  Event<> BannerStateChanged;

  virtual bool IsBannerShown() const = 0;
  virtual std::optional<Rect> BannerRect() const = 0;  // in pixels
};

/// Keeps its node in the fully visible part of the screen: away from notches and rounded corners, and above the ad
/// banner.
///
///   <SafeArea axes="vertical">
class SafeArea : public Component {
 public:
  SafeArea();

  Event<> Changed;

  void Refresh();
  void OnEnable() override { Refresh(); }
  void OnLayout() override { Refresh(); }  // the size of the screen may have changed

 private:
  enum class Axes { Both, Horizontal, Vertical };

  // These methods return fractions of the screen size.
  device::Insets ComputeInsets() const;
  float ComputeBannerInset(const device::Insets& insets) const;

  InjectOptional<IBanner> _banner;
  InjectOptional<device::Screen> _screen;
  Setting<Axes> _axes{"axes"};
  device::Insets _insets;
};

}  // namespace client
