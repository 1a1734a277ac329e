/*
 * Fits the node between the device's insets and above a shown banner. Enabling, layout and banner
 * changes lead to Refresh, which recomputes the insets and writes the node's margins, but lays out
 * the stage and raises Changed only if the insets differ from the last ones.
 */
#include "safe_area.h"

#include "engine/scene/stage.h"

namespace client {

SafeArea::SafeArea() {
  if (_banner) {
    _banner->BannerStateChanged.Add(this, &SafeArea::Refresh);
  }
}

device::Insets SafeArea::ComputeInsets() const {
  device::Insets insets = _screen ? _screen->SafeAreaInsets() : device::Insets();
  if (_banner && _banner->IsBannerShown()) {
    insets.bottom += ComputeBannerInset(insets);
  }
  // Opposite insets that add up to 1 or more leave no room, so all four are dropped: top 0.5 and
  // bottom 0.5 give no insets at all.
  bool hasVisibleArea = insets.left + insets.right < 1 && insets.top + insets.bottom < 1;
  return hasVisibleArea ? insets : device::Insets();
}

/// Returns the height of the banner, scaled to the width between the insets, as a fraction of the screen height.
float SafeArea::ComputeBannerInset(const device::Insets& insets) const {
  constexpr float DefaultBannerHeightPixels = 150;
  Point stageSize = GetStage().Root().Size();
  float pixelsPerUnit = _screen ? static_cast<float>(_screen->Height()) / stageSize.y : 1;
  Point screenPixels = stageSize * pixelsPerUnit;
  Rect banner = _banner->BannerRect().value_or(Rect());
  bool hasSize = banner.width > 1;
  if (!hasSize) {
    LogWarning("Banner width < 1");
    return DefaultBannerHeightPixels / screenPixels.y;
  }
  float availableWidth = screenPixels.x * (1 - insets.left - insets.right);
  // A 320 x 50 banner across 1080 pixels becomes 50 * 1080 / 320 = 168.75 pixels high.
  float bannerHeight = banner.height * availableWidth / banner.width;
  return bannerHeight / screenPixels.y;
}

void SafeArea::Refresh() {
  device::Insets insets = ComputeInsets();
  Placement placement = GetNode().GetPlacement();
  Point stageSize = GetStage().Root().Size();
  placement.axes[Width] = {.startAnchor = 0, .endAnchor = 1};
  placement.axes[Height] = {.startAnchor = 0, .endAnchor = 1};
  if (_axes != Axes::Vertical) {
    placement.axes[Width].leadingMargin = insets.left * stageSize.x;
    placement.axes[Width].trailingMargin = insets.right * stageSize.x;
  }
  if (_axes != Axes::Horizontal) {
    placement.axes[Height].leadingMargin = insets.top * stageSize.y;
    placement.axes[Height].trailingMargin = insets.bottom * stageSize.y;
  }
  GetNode().SetPlacement(placement);
  if (_insets != insets) {
    // Stored before LayOut, so that a nested Refresh from OnLayout finds no difference and the
    // recursion ends.
    _insets = insets;
    GetStage().LayOut();
    Changed.Raise();
  }
}

}  // namespace client
