/*
 * Works out where the ends and sides of a tile point on a grid whose y axis points north.
 * Everything derives from the orientation, so a quarter turn only has to change that and the
 * centre.
 */
#include "table_tile_position.h"

#include <stdexcept>

namespace client {

TableTileOrientation Rotate(TableTileOrientation orientation, bool clockwise) {
  using enum TableTileOrientation;
  switch (orientation) {
    case SouthToNorth:
      return clockwise ? WestToEast : EastToWest;
    case WestToEast:
      return clockwise ? NorthToSouth : SouthToNorth;
    case NorthToSouth:
      return clockwise ? EastToWest : WestToEast;
    default:
      return clockwise ? SouthToNorth : NorthToSouth;
  }
}

GridPoint TableTilePosition::Direction() const {
  switch (Orientation) {
    case TableTileOrientation::SouthToNorth:
      return {0, 1};
    case TableTileOrientation::NorthToSouth:
      return {0, -1};
    case TableTileOrientation::WestToEast:
      return {1, 0};
    default:
      return {-1, 0};
  }
}

GridPoint TableTilePosition::Side1Direction() const {
  GridPoint direction = Direction();
  // A quarter turn anticlockwise: north (0, 1) gives west (-1, 0).
  return {-direction.y, direction.x};
}

GridPoint TableTilePosition::GetConnectionDirection(ConnectionId id) const {
  switch (id) {
    case ConnectionId::FirstEnd:
      return -Direction();
    case ConnectionId::SecondEnd:
      return Direction();
    case ConnectionId::Side1:
      return Side1Direction();
    case ConnectionId::Side2:
      return -Side1Direction();
    default:
      // `None` ends up here, so test a `TileConnection` before using its ends.
      throw std::invalid_argument("The tile has no such connection");
  }
}

GridPoint TableTilePosition::GetConnectionOffset(ConnectionId id) const {
  bool isEnd = id == ConnectionId::FirstEnd || id == ConnectionId::SecondEnd;
  // Half the tile's length or half its width.
  return GetConnectionDirection(id) * (isEnd ? 2 : 1);
}

// Clockwise around (0, 1), a northward tile centred at (0, 4) moves to (3, 1) and points east.
// `ParentRelativeRotation` and `Assigned` return to their defaults, so the caller must set the
// turn afterwards.
TableTilePosition TableTilePosition::Rotate(bool clockwise, GridPoint origin) const {
  GridPoint offset = Coordinates - origin;
  GridPoint rotatedOffset = clockwise ? GridPoint{offset.y, -offset.x} : GridPoint{-offset.y, offset.x};
  return {.Orientation = client::Rotate(Orientation, clockwise), .Coordinates = origin + rotatedOffset};
}

}  // namespace client
