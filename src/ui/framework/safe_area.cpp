#include "safe_area.h"

#include "engine/scene/stage.h"

namespace client {

SafeArea::SafeArea() {
  if (_banner) {
    _banner->BannerStateChanged.Add(this, &SafeArea::Refresh);
  }
}

device::Edges SafeArea::Compute() const {
  constexpr float DefaultBannerHeight = 150;  // in pixels, where nobody tells it
  device::Edges lost = _screen ? _screen->HiddenEdges() : device::Edges();
  if (_banner && _banner->IsBannerShown()) {
    Point pixels = GetStage().Root().Size();
    if (_screen) {
      pixels = pixels * (static_cast<float>(_screen->Height()) / pixels.y);
    }
    Rect banner = _banner->BannerRect().value_or(Rect());
    float width = pixels.x * (1 - lost.left - lost.right);
    bool isKnown = banner.width > 1;
    if (!isKnown) {
      LogWarning("Banner width < 1");
    }
    lost.bottom += (isKnown ? banner.height * width / banner.width : DefaultBannerHeight) / pixels.y;
  }
  bool isAnythingLeft = lost.left + lost.right < 1 && lost.top + lost.bottom < 1;
  return isAnythingLeft ? lost : device::Edges();
}

void SafeArea::Refresh() {
  device::Edges lost = Compute();
  Placement placement = GetNode().GetPlacement();
  Point stage = GetStage().Root().Size();
  auto fill = [&](Axis axis, float before, float after, bool isKept) {
    placement.axes[axis] = {.from = 0, .to = 1, .before = isKept ? before : 0, .after = isKept ? after : 0};
  };
  fill(Width, lost.left * stage.x, lost.right * stage.x, _axes != Axes::Vertical);
  fill(Height, lost.top * stage.y, lost.bottom * stage.y, _axes != Axes::Horizontal);
  GetNode().SetPlacement(placement);
  if (std::exchange(_lost, lost) != lost) {
    GetStage().LayOut();
    Changed.Raise();
  }
}

}  // namespace client
