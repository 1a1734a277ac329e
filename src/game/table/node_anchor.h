#pragma once

#include <string>

#include "client.h"
#include "engine/scene/stage.h"

namespace client {

/// Tracks the centre of a UI node, so that objects on the table can follow the layout. Given a name, tracks the first
/// node with that name, which may be created later than the table.
class NodeAnchor {
 public:
  NodeAnchor() = default;
  explicit NodeAnchor(std::string name) : _name(std::move(name)) {}
  explicit NodeAnchor(Node& node) : _node(&node) {}

  /// True if the node has moved since the last call, or if the stage was resized. False if there is no such node.
  bool HasMovedSinceLastCall(Stage& stage);

  Point Position() const { return _position; }

 private:
  std::string _name;
  WeakRef<Node> _node;
  Point _position;
  Point _stageSize;
};

}  // namespace client
