#include "interface_place.h"

namespace client {

std::optional<Rect> InterfacePlace::TakeNew(Stage& stage) {
  if (!_node && !_name.empty()) {
    _node = stage.Root().FindBelow(_name);
  }
  if (!_node) {
    return {};
  }
  draw::Transform toStage = _node->ToStage();
  Point begin = toStage({});
  Point end = toStage(_node->Size());
  std::optional area = Rect{begin.x, begin.y, end.x - begin.x, end.y - begin.y};
  return std::exchange(_known, area) == area ? std::nullopt : area;
}

}  // namespace client
