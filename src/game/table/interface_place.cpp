/*
 * Looks the node up by name until it is found, then compares its centre with the last one.
 */
#include "interface_place.h"

namespace client {

bool InterfacePlace::HasMoved(Stage& stage) {
  if (!_node && !_name.empty()) {
    _node = stage.Root().FindBelow(_name);
  }
  if (!_node) {
    return false;
  }
  bool isResized = std::exchange(_stageSize, stage.Root().Size()) != stage.Root().Size();
  if (isResized) {
    stage.LayOut();
  }
  Point place = _node->ToStage()(_node->Area().Centre());
  // The exchange comes first, so that the new place is stored even after a resize.
  return std::exchange(_place, place) != place || isResized;
}

}  // namespace client
