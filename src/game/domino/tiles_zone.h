#pragma once

#include "engine/core/random.h"
#include "tile.h"

namespace client {

class DominoPresetsService;
class SoundsAndVibrations;

/// Holds tiles in an order, and tells them where to lie. All that it lets fly at once, as when tiles are dealt or leave
/// the table, can be brought to its end, or stopped.
class TilesZone : public Body {
 public:
  const std::vector<Tile*>& Tiles() const { return _tiles; }
  int GetTileCount() const { return static_cast<int>(_tiles.size()); }

  /// -1 if the tile is not here.
  int IndexOf(const Tile& tile) const;

  /// Whether tiles are dealt, shown or taken away.
  bool Animating() const;

  /// Jumps to the end of that.
  void FastForwardAnimation() { InterruptAnimation(true); }

  /// Ends it where it is, unless tiles leave: they always go to the end.
  void InterruptAnimation(bool complete);

  /// Ends all tiles. With `animate` they fly away first, from the last to the first. Gives how long that takes.
  virtual float Clear(bool animate, bool skipDelay);

 protected:
  /// Takes a tile, wherever it is. It keeps its place on the screen until it gets another.
  void Insert(Tile& tile, std::size_t index);
  void Remove(Tile& tile);

  /// Lets a tile fly as a part of what goes on.
  void Animate(Tile& tile, Flight flight);

  /// One of so many begins to fly away.
  virtual void OnTileLeaves(int /*index*/, int /*count*/) {}

  Inject<DominoPresetsService> _presets;
  Inject<SoundsAndVibrations> _sounds;
  std::vector<Tile*> _tiles;

 private:
  core::Random _random;
  std::vector<Ref<Tile>> _animated;
  bool _animatingClear = false;
};

}  // namespace client
