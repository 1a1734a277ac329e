#pragma once

#include "engine/core/random.h"
#include "tile.h"
#include "tiles_movement_presets.h"

namespace client {

class DominoPresetsService;
class SoundsAndVibrations;

/// An ordered group of tiles, such as a hand. Animations of the whole group, such as dealing, can be stopped or
/// skipped.
class TilesZone : public Body {
 public:
  const std::vector<Tile*>& Tiles() const { return _tiles; }
  int GetTileCount() const { return static_cast<int>(_tiles.size()); }

  /// Returns -1 if the tile is not in this zone.
  int IndexOf(const Tile& tile) const;

  /// True while tiles are being dealt, revealed or cleared, or are flying to the table.
  bool Animating() const;

  void FastForwardAnimation() { InterruptAnimation(/*shouldSkipToEnd=*/true); }

  /// Stops the animation. The tiles glide to their target positions or, if `shouldSkipToEnd` is true, jump there. Tiles
  /// that are leaving the table are destroyed in either case.
  void InterruptAnimation(bool shouldSkipToEnd = false);

  /// Removes all tiles, starting with the first one. Returns the duration of the animation in seconds.
  virtual float Clear(ClearAnimation animation);

 protected:
  /// Adds a tile to this zone. The tile keeps its position on the screen until it gets a target pose.
  void Insert(Tile& tile, std::size_t index);
  void Remove(Tile& tile);

  /// Starts a tile's flight as part of the group's animation.
  void Animate(Tile& tile, Flight flight);

  Tile& GetTile(int index) const { return *_tiles[static_cast<std::size_t>(index)]; }

  /// Called for each of the `count` tiles that fly away. `index` is 0 for the first tile that leaves.
  virtual void OnTileLeaving(int /*index*/, int /*count*/) {}

  Inject<DominoPresetsService> _presets;
  Inject<SoundsAndVibrations> _sounds;
  std::vector<Tile*> _tiles;

 private:
  void FlyAway(Tile& tile, int index, int count, ClearAnimation animation);

  core::Random _random;
  std::vector<WeakRef<Tile>> _animatedTiles;
  bool _animatingClear = false;
};

}  // namespace client
