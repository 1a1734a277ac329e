#include "visible_table_area.h"

namespace client {

std::optional<Rect> VisibleTableArea::TakeNew(const Space& table) {
  bool hasTopMoved = _topLeft.HasMoved(table.GetStage());
  if (!_bottomRight.HasMoved(table.GetStage()) && !hasTopMoved) {
    return {};
  }
  Point begin = _topLeft.Place();
  Point end = _bottomRight.Place();
  Point shift = table.GetNode().Position();  // a table that shakes just now comes to rest where it belongs
  auto touch = [&](float x, float y) { return table.Touch(Point{x, y} + shift); };
  Point corners[] = {touch(begin.x, begin.y), touch(end.x, begin.y), touch(end.x, end.y), touch(begin.x, end.y)};
  float left = std::max({corners[0].x, corners[3].x, _bounds.x});
  float top = std::max({corners[0].y, corners[1].y, _bounds.y});
  float right = std::min({corners[1].x, corners[2].x, _bounds.Right()});
  float bottom = std::min({corners[2].y, corners[3].y, _bounds.Bottom()});
  bool isEmpty = right <= left || bottom <= top;
  return isEmpty ? Rect{left, top, 1, 1} : Rect{left, top, right - left, bottom - top};
}

}  // namespace client
