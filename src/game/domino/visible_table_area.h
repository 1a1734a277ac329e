#pragma once

#include "engine/scene/space.h"
#include "game/table/node_anchor.h"

namespace client {

/// The part of the table that the UI leaves free for the tiles.
class VisibleTableArea {
 public:
  /// `bounds` is the largest possible area, in the units of the table.
  explicit VisibleTableArea(const Rect& bounds) : _bounds(bounds) {}

  /// Returns the visible area, or nothing if it has not changed since the last call.
  std::optional<Rect> GetIfChanged(const Space& table);

 private:
  Rect GetVisibleArea(const Space& table) const;

  NodeAnchor _topLeft{"visibleTableTopLeft"};
  NodeAnchor _bottomRight{"visibleTableBottomRight"};
  Rect _bounds;
};

}  // namespace client
