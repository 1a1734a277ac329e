#pragma once

#include <string>

#include "client.h"
#include "engine/scene/stage.h"

namespace client {

/// Tracks the centre of a UI node, so that objects on the table can follow the layout. If constructed with a name,
/// finds the first node with that name, even if it is created later.
class NodeAnchor {
 public:
  NodeAnchor() = default;
  explicit NodeAnchor(std::string name) : _name(std::move(name)) {}
  explicit NodeAnchor(Node& node) : _node(&node) {}

  /// True if the node has moved since the last call, or if the stage was resized, because the table then moves below
  /// the node. False if there is no such node.
  bool HasMovedSinceLastCall(Stage& stage);

  /// The node's position on the stage when HasMovedSinceLastCall was last called.
  Point Position() const { return _position; }

 private:
  std::string _name;
  WeakRef<Node> _node;
  Point _position;
  Point _stageSize;
};

}  // namespace client
