#pragma once

#include "engine/scene/space.h"
#include "game/table/interface_place.h"

namespace client {

/// The part of the table that the screen leaves free for the tiles.
class VisibleTableArea {
 public:
  /// The area never reaches beyond `bounds`, which are on the table.
  explicit VisibleTableArea(const Rect& bounds) : _bounds(bounds) {}

  /// None as long as it stays the same.
  std::optional<Rect> TakeNew(const Space& table);

 private:
  InterfacePlace _topLeft{"visibleTableTopLeft"};
  InterfacePlace _bottomRight{"visibleTableBottomRight"};
  Rect _bounds;
};

}  // namespace client
