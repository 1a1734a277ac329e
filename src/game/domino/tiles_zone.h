#pragma once

#include "engine/core/random.h"
#include "tile.h"

namespace client {

class DominoPresetsService;
class SoundsAndVibrations;

/// An ordered group of tiles, such as a hand. Animations of the whole group, such as dealing, can be skipped or
/// interrupted.
class TilesZone : public Body {
 public:
  const std::vector<Tile*>& Tiles() const { return _tiles; }
  int GetTileCount() const { return static_cast<int>(_tiles.size()); }

  /// Returns -1 if the tile is not in this zone.
  int IndexOf(const Tile& tile) const;

  /// True while tiles are being dealt, revealed or cleared, or are flying to the table.
  bool Animating() const;

  void FastForwardAnimation() { InterruptAnimation(true); }

  /// Stops the group's animation where it is or, if `complete` is true, at its end. Clearing always jumps to the end.
  void InterruptAnimation(bool complete);

  /// Destroys all tiles. With `animate`, they fly away first, in reverse order. Returns the duration in seconds.
  virtual float Clear(bool animate, bool skipDelay);

 protected:
  /// Adds a tile to this zone. The tile keeps its position on the screen until it gets a target pose.
  void Insert(Tile& tile, std::size_t index);
  void Remove(Tile& tile);

  /// Starts a flight that belongs to the group's animation.
  void Animate(Tile& tile, Flight flight);

  /// Called when tile `index` of `count` starts to fly away.
  virtual void OnTileLeaving(int /*index*/, int /*count*/) {}

  Inject<DominoPresetsService> _presets;
  Inject<SoundsAndVibrations> _sounds;
  std::vector<Tile*> _tiles;

 private:
  core::Random _random;
  std::vector<WeakRef<Tile>> _animatedTiles;
  bool _animatingClear = false;
};

}  // namespace client
