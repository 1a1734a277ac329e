#pragma once

#include "tile_sum.h"
#include "tiles_zone.h"

namespace client {

/// The tiles that a player holds. At the end of a round all see what he has left.
class HandTilesZone : public TilesZone {
 public:
  /// Lays tiles where they belong at once, without a flight.
  void AddTiles(const std::vector<Tile*>& tiles);

  /// Tells whether the hand was just dealt, or something like that, which is over now.
  bool RemoveTile(Tile& tile);

  /// Lets the tiles come onto the table. Gives how long it takes.
  float AnimateDealing();

  /// Shows the tiles with their pips, which stand on this colour. Gives how long it takes, without the delay.
  float RevealTiles(Colour colour, float delay);
  bool RevealMode() const { return _revealMode; }

  float Clear(bool animate, bool skipDelay) override;

 protected:
  /// Where a tile lies: its goal, in normal or in reveal mode.
  virtual Pose PlaceOf(int index) const = 0;

  /// From the left to the right.
  virtual std::size_t IndexFor(const Tile& /*tile*/) const { return _tiles.size(); }

  /// Which one is turned when.
  virtual int RevealRankOf(int index) const { return index; }

  virtual void OnTilesUpdated() {}

  void TakeTile(Tile& tile);

  /// Lets tiles glide to where they belong now, but for one that a finger holds.
  virtual void Arrange();

  /// How much of the table one sees, in lengths of this hand. From there the tiles come.
  float _visibleWidth = 1000;

 private:
  void MakeSum(Tile& tile, Colour colour) const;

  bool _revealMode = false;
};

}  // namespace client
