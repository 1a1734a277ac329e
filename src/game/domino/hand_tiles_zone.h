#pragma once

#include "tile_sum.h"
#include "tiles_zone.h"

namespace client {

/// The tiles in a player's hand. At the end of a round, they are revealed to everybody.
class HandTilesZone : public TilesZone {
 public:
  /// Adds tiles without an animation.
  void AddTiles(const std::vector<Tile*>& tiles);

  /// Removes a tile. Interrupts animations of the whole hand, such as dealing.
  void RemoveTile(Tile& tile);

  /// Lets the tiles slide in from the side. Returns the duration in seconds.
  float AnimateDealing();

  /// Turns the tiles face up after `delay` seconds, and shows their pip sums on a background of the given colour.
  /// Returns the duration in seconds, excluding the delay.
  float RevealTiles(Colour colour, float delay);
  bool RevealMode() const { return _revealMode; }

  float Clear(ClearAnimation animation) override;

 protected:
  /// Returns the target pose of a tile, both in normal and in reveal mode.
  virtual Pose GetTilePose(int index) const = 0;

  /// Returns the index at which to insert a new tile. Tiles are ordered from left to right.
  virtual std::size_t GetInsertionIndex(const Tile& /*tile*/) const { return _tiles.size(); }

  /// Returns a tile's position in the order in which tiles are turned over.
  virtual int GetRevealOrder(int index) const { return index; }

  virtual void OnTilesUpdated() {}

  void InsertTile(Tile& tile);

  /// True while the player is dragging the tile. A dragged tile still belongs to the hand.
  bool IsDragged(const Tile& tile) const { return tile.GetNode().Parent() != &GetNode(); }

  /// Moves all tiles to their places, except one that is being dragged.
  virtual void Arrange();

  /// The visible width of the table, in the hand's units. Dealt tiles slide in from beyond its edge.
  float _visibleWidth = 1000;

 private:
  void ShowPipSum(Tile& tile, Colour colour) const;

  bool _revealMode = false;
};

}  // namespace client
