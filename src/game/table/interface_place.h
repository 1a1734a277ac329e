#pragma once

#include <string>

#include "client.h"
#include "engine/scene/stage.h"

namespace client {

/// The middle of a node in the interface, to which something on the table keeps wherever the layout puts it. A name
/// stands for the first node that is called so; it may come later than the table.
class InterfacePlace {
 public:
  InterfacePlace() = default;
  explicit InterfacePlace(std::string name) : _name(std::move(name)) {}
  explicit InterfacePlace(Node& node) : _node(&node) {}

  /// Whether it is elsewhere than when this was last asked, or the stage has another size. What is not there has not
  /// moved.
  bool HasMoved(Stage& stage);

  Point Place() const { return _place; }

 private:
  std::string _name;
  Ref<Node> _node;
  Point _place;
  Point _stageSize;
};

}  // namespace client
