#pragma once

#include <string>

#include "client.h"
#include "engine/scene/stage.h"

namespace client {

/// A node of the interface to which something on the table keeps, wherever the layout puts it. A name stands for the
/// first node that is called so; it may come later than the table.
class InterfacePlace {
 public:
  InterfacePlace() = default;
  explicit InterfacePlace(std::string name) : _name(std::move(name)) {}
  explicit InterfacePlace(Node& node) : _node(&node) {}

  /// Its area on the stage. None while it is not there, or as long as it stays the same.
  std::optional<Rect> TakeNew(Stage& stage);

 private:
  std::string _name;
  Ref<Node> _node;
  std::optional<Rect> _known;
};

}  // namespace client
