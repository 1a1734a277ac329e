#pragma once

#include <algorithm>

#include "data/domino.h"

namespace client {

/// A point or an offset on the grid of the table. x points east, y points north.
struct GridPoint {
  int x = 0;
  int y = 0;

  friend constexpr GridPoint operator+(GridPoint a, GridPoint b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr GridPoint operator-(GridPoint a, GridPoint b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr GridPoint operator*(GridPoint a, int factor) { return {a.x * factor, a.y * factor}; }
  constexpr GridPoint operator-() const { return {-x, -y}; }
  constexpr bool operator==(const GridPoint&) const = default;
};

/// A rectangle of grid cells.
struct GridRect {
  int x = 0;
  int y = 0;
  int width = 0;
  int height = 0;

  constexpr bool operator==(const GridRect&) const = default;

  /// False for rectangles that only touch.
  constexpr bool Overlaps(const GridRect& other) const {
    return x < other.x + other.width && other.x < x + width && y < other.y + other.height && other.y < y + height;
  }

  constexpr GridRect Expand(int byX, int byY) const { return {x - byX, y - byY, width + 2 * byX, height + 2 * byY}; }

  /// Returns the smallest rectangle that contains both.
  constexpr GridRect Unite(const GridRect& other) const {
    int left = std::min(x, other.x);
    int bottom = std::min(y, other.y);
    return {left, bottom, std::max(x + width, other.x + other.width) - left,
            std::max(y + height, other.y + other.height) - bottom};
  }
};

/// The direction from the first end of a tile to the second.
enum class TableTileOrientation { SouthToNorth, NorthToSouth, WestToEast, EastToWest };

constexpr bool IsVertical(TableTileOrientation orientation) {
  return orientation == TableTileOrientation::SouthToNorth || orientation == TableTileOrientation::NorthToSouth;
}

/// Rotates by 90 degrees.
TableTileOrientation Rotate(TableTileOrientation orientation, bool clockwise);

constexpr data::DominoTileConnectionId GetOpposite(data::DominoTileConnectionId id) {
  using enum data::DominoTileConnectionId;
  return id == None ? None : data::DominoTileConnectionId((static_cast<int>(id) + 2) % 4);
}

/// The position of a tile on the grid. A tile is two cells wide and four cells long.
struct TableTilePosition {
  using ConnectionId = data::DominoTileConnectionId;

  TableTileOrientation Orientation = TableTileOrientation::SouthToNorth;
  GridPoint Coordinates;           // of the centre
  int ParentRelativeRotation = 0;  // turn of the line at this tile: 0 straight on, 1 clockwise, -1 anticlockwise
  bool Assigned = false;           // whether the layout has checked that there is enough space

  bool operator==(const TableTilePosition&) const = default;

  GridPoint Direction() const;       // towards the second end
  GridPoint Side1Direction() const;  // to the left of Direction()
  constexpr GridRect Bounds() const {
    return IsVertical(Orientation) ? GridRect{Coordinates.x - 1, Coordinates.y - 2, 2, 4}
                                   : GridRect{Coordinates.x - 2, Coordinates.y - 1, 4, 2};
  }

  /// The direction to a tile that is joined at this connection.
  GridPoint GetConnectionDirection(ConnectionId id) const;

  /// The point where a tile that is joined at this connection touches this tile.
  GridPoint GetConnectionCoordinates(ConnectionId id) const { return Coordinates + GetConnectionOffset(id); }
  GridPoint GetConnectionOffset(ConnectionId id) const;  // from the centre

  /// Returns this position after a rotation by 90 degrees around `origin`.
  TableTilePosition Rotate(bool clockwise, GridPoint origin) const;
};

}  // namespace client
