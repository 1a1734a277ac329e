#include "node_anchor.h"

namespace client {

bool NodeAnchor::HasMovedSinceLastCall(Stage& stage) {
  if (!_node && !_name.empty()) {
    _node = stage.Root().FindInTree(_name);
  }
  if (!_node) {
    return false;
  }
  bool isResized = stage.Root().Size() != _stageSize;
  if (isResized) {
    _stageSize = stage.Root().Size();
    stage.LayOut();  // so that the node is already in its new place
  }
  Point lastPosition = _position;
  _position = _node->ToStage()(_node->Area().Centre());
  return isResized || _position != lastPosition;
}

}  // namespace client
