#include "visible_table_area.h"

namespace client {

std::optional<Rect> VisibleTableArea::GetIfChanged(const Space& table) {
  bool hasTopLeftMoved = _topLeft.HasMovedSinceLastCall(table.GetStage());
  bool hasBottomRightMoved = _bottomRight.HasMovedSinceLastCall(table.GetStage());
  if (!hasTopLeftMoved && !hasBottomRightMoved) {
    return {};
  }
  return GetVisibleArea(table);
}

/// The visible area is a trapezium, because the camera looks at the table from an angle. Returns the widest rectangle
/// of the same height inside the trapezium.
Rect VisibleTableArea::GetVisibleArea(const Space& table) const {
  Point start = _topLeft.Position();
  Point end = _bottomRight.Position();
  Point shakeOffset = table.GetNode().Position();  // keeps the area the same while the table shakes
  auto toTable = [&](float x, float y) { return table.PointOnPlane(Point{x, y} + shakeOffset); };
  Point topLeft = toTable(start.x, start.y);
  Point topRight = toTable(end.x, start.y);
  Point bottomRight = toTable(end.x, end.y);
  Point bottomLeft = toTable(start.x, end.y);
  float left = std::max({topLeft.x, bottomLeft.x, _bounds.x});
  float top = std::max({topLeft.y, topRight.y, _bounds.y});
  float right = std::min({topRight.x, bottomRight.x, _bounds.Right()});
  float bottom = std::min({bottomRight.y, bottomLeft.y, _bounds.Bottom()});
  bool isEmpty = right <= left || bottom <= top;
  constexpr float MinSize = 1;
  return isEmpty ? Rect{left, top, MinSize, MinSize} : Rect{left, top, right - left, bottom - top};
}

}  // namespace client
