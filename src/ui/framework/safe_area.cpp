#include "safe_area.h"

#include "engine/scene/stage.h"

namespace client {

SafeArea::SafeArea() {
  if (_banner) {
    _banner->BannerStateChanged.Add(this, &SafeArea::Refresh);
  }
}

device::Insets SafeArea::ComputeInsets() const {
  constexpr float DefaultBannerHeight = 150;  // in pixels, if the banner does not report it
  device::Insets insets = _screen ? _screen->SafeAreaInsets() : device::Insets();
  if (_banner && _banner->IsBannerShown()) {
    Point screenSize = GetStage().Root().Size();
    if (_screen) {
      screenSize = screenSize * (static_cast<float>(_screen->Height()) / screenSize.y);
    }
    Rect banner = _banner->BannerRect().value_or(Rect());
    float width = screenSize.x * (1 - insets.left - insets.right);
    bool hasBannerRect = banner.width > 1;
    if (!hasBannerRect) {
      LogWarning("Banner width < 1");
    }
    insets.bottom += (hasBannerRect ? banner.height * width / banner.width : DefaultBannerHeight) / screenSize.y;
  }
  bool hasVisibleArea = insets.left + insets.right < 1 && insets.top + insets.bottom < 1;
  return hasVisibleArea ? insets : device::Insets();
}

void SafeArea::Refresh() {
  device::Insets insets = ComputeInsets();
  Placement placement = GetNode().GetPlacement();
  Point stageSize = GetStage().Root().Size();
  auto setAxis = [&](Axis axis, float leadingMargin, float trailingMargin, bool isApplied) {
    placement.axes[axis] = {.startAnchor = 0,
                            .endAnchor = 1,
                            .leadingMargin = isApplied ? leadingMargin : 0,
                            .trailingMargin = isApplied ? trailingMargin : 0};
  };
  setAxis(Width, insets.left * stageSize.x, insets.right * stageSize.x, _axes != Axes::Vertical);
  setAxis(Height, insets.top * stageSize.y, insets.bottom * stageSize.y, _axes != Axes::Horizontal);
  GetNode().SetPlacement(placement);
  if (std::exchange(_insets, insets) != insets) {
    GetStage().LayOut();
    Changed.Raise();
  }
}

}  // namespace client
