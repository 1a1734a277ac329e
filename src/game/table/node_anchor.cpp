#include "node_anchor.h"

namespace client {

bool NodeAnchor::HasMovedSinceLastCall(Stage& stage) {
  if (!_node && !_name.empty()) {
    _node = stage.Root().FindDescendant(_name);
  }
  if (!_node) {
    return false;
  }
  bool isResized = std::exchange(_stageSize, stage.Root().Size()) != stage.Root().Size();
  if (isResized) {
    stage.LayOut();
  }
  Point position = _node->ToStage()(_node->Area().Centre());
  return std::exchange(_position, position) != position || isResized;
}

}  // namespace client
