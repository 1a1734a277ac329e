#include "interface_place.h"

namespace client {

bool InterfacePlace::HasMoved(Stage& stage) {
  if (!_node && !_name.empty()) {
    _node = stage.Root().FindBelow(_name);
  }
  Point place = _node ? _node->ToStage()(_node->Area().Centre()) : _place;
  return std::exchange(_place, place) != place;
}

}  // namespace client
