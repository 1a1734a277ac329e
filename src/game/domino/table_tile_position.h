#pragma once

#include <algorithm>

#include "data/domino.h"

namespace client {

/// A place or a way on the grid of the table. x goes to the east, y to the north.
struct GridPoint {
  int x = 0;
  int y = 0;

  friend constexpr GridPoint operator+(GridPoint a, GridPoint b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr GridPoint operator-(GridPoint a, GridPoint b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr GridPoint operator*(GridPoint a, int factor) { return {a.x * factor, a.y * factor}; }
  constexpr GridPoint operator-() const { return {-x, -y}; }
  constexpr bool operator==(const GridPoint&) const = default;
};

/// Cells of the grid.
struct GridRect {
  int x = 0;
  int y = 0;
  int width = 0;
  int height = 0;

  constexpr bool operator==(const GridRect&) const = default;

  /// Those that only touch do not overlap.
  constexpr bool Overlaps(const GridRect& other) const {
    return x < other.x + other.width && other.x < x + width && y < other.y + other.height && other.y < y + height;
  }

  constexpr GridRect Grown(int byX, int byY) const { return {x - byX, y - byY, width + 2 * byX, height + 2 * byY}; }

  /// The smallest one with both in it.
  constexpr GridRect With(const GridRect& other) const {
    int left = std::min(x, other.x);
    int bottom = std::min(y, other.y);
    return {left, bottom, std::max(x + width, other.x + other.width) - left,
            std::max(y + height, other.y + other.height) - bottom};
  }
};

/// From the first end of a tile to its second one.
enum class TableTileOrientation { SouthToNorth, NorthToSouth, WestToEast, EastToWest };

constexpr bool IsVertical(TableTileOrientation orientation) {
  return orientation == TableTileOrientation::SouthToNorth || orientation == TableTileOrientation::NorthToSouth;
}

/// Turned by a quarter.
TableTileOrientation Rotate(TableTileOrientation orientation, bool clockwise);

constexpr data::DominoTileConnectionId GetOpposite(data::DominoTileConnectionId id) {
  using enum data::DominoTileConnectionId;
  return id == None ? None : data::DominoTileConnectionId((static_cast<int>(id) + 2) % 4);
}

/// Where a tile lies on the table. It is two cells wide and four long.
struct TableTilePosition {
  using ConnectionId = data::DominoTileConnectionId;

  TableTileOrientation Orientation = TableTileOrientation::SouthToNorth;
  GridPoint Coordinates;           // of its middle
  int ParentRelativeRotation = 0;  // the turn that the line takes here: 0 straight on, 1 clockwise, -1 the other way
  bool Assigned = false;           // it was looked for, and keeps clear of all others

  bool operator==(const TableTilePosition&) const = default;

  GridPoint Direction() const;       // to the second end
  GridPoint Side1Direction() const;  // to the left of that
  constexpr GridRect Bounds() const {
    return IsVertical(Orientation) ? GridRect{Coordinates.x - 1, Coordinates.y - 2, 2, 4}
                                   : GridRect{Coordinates.x - 2, Coordinates.y - 1, 4, 2};
  }

  /// To a neighbour that is joined there.
  GridPoint GetConnectionDirection(ConnectionId id) const;

  /// Where the two meet.
  GridPoint GetConnectionCoordinates(ConnectionId id) const;

  /// Turned by a quarter around a place.
  TableTilePosition Rotate(bool clockwise, GridPoint origin) const;
};

}  // namespace client
