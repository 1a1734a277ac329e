#include "visible_table_area.h"

namespace client {

std::optional<Rect> VisibleTableArea::GetIfChanged(const Space& table) {
  bool hasTopMoved = _topLeft.HasMovedSinceLastCall(table.GetStage());
  if (!_bottomRight.HasMovedSinceLastCall(table.GetStage()) && !hasTopMoved) {
    return {};
  }
  Point topLeft = _topLeft.Position();
  Point bottomRight = _bottomRight.Position();
  Point shift = table.GetNode().Position();  // ignores the offset of a table that is shaking
  auto toTable = [&](float x, float y) { return table.PointOnPlane(Point{x, y} + shift); };
  Point corners[] = {toTable(topLeft.x, topLeft.y), toTable(bottomRight.x, topLeft.y),
                     toTable(bottomRight.x, bottomRight.y), toTable(topLeft.x, bottomRight.y)};
  float left = std::max({corners[0].x, corners[3].x, _bounds.x});
  float top = std::max({corners[0].y, corners[1].y, _bounds.y});
  float right = std::min({corners[1].x, corners[2].x, _bounds.Right()});
  float bottom = std::min({corners[2].y, corners[3].y, _bounds.Bottom()});
  bool isEmpty = right <= left || bottom <= top;
  return isEmpty ? Rect{left, top, 1, 1} : Rect{left, top, right - left, bottom - top};
}

}  // namespace client
