/*
 * Keeps an ordered list of tiles and, separately, weak references to the tiles that it sent
 * flying. An animated clear empties the first list at once but records the tiles in the second, so
 * an interruption still reaches tiles that no longer belong to the zone. Each of them is destroyed
 * by its landing callback.
 */
#include "tiles_zone.h"

#include "domino_presets_service.h"

namespace client {

int TilesZone::IndexOf(const Tile& tile) const {
  auto found = std::ranges::find(_tiles, &tile);
  return found == _tiles.end() ? -1 : static_cast<int>(found - _tiles.begin());
}

void TilesZone::Insert(Tile& tile, std::size_t index) {
  _tiles.insert(_tiles.begin() + static_cast<std::ptrdiff_t>(index), &tile);
  tile.SetCurrentZone(this);
  tile.GetNode().SetParent(GetNode(), Node::Keep::StagePose);
}

void TilesZone::Remove(Tile& tile) {
  std::erase(_tiles, &tile);
  // Without this, interrupting the group later would also stop a flight that the tile makes after
  // leaving this zone.
  std::erase_if(_animatedTiles, [&](const WeakRef<Tile>& animatedTile) { return animatedTile.Get() == &tile; });
  tile.SetCurrentZone(nullptr);
  tile.CancelFlight();
}

void TilesZone::Animate(Tile& tile, Flight flight) {
  _animatedTiles.emplace_back(&tile);
  tile.Fly(std::move(flight));
}

bool TilesZone::Animating() const {
  // Tiles stay in the list after they land, so its size alone does not tell whether anything
  // moves.
  return std::ranges::any_of(_animatedTiles, [](const WeakRef<Tile>& tile) { return tile && tile->IsFlying(); });
}

void TilesZone::InterruptAnimation(bool shouldSkipToEnd) {
  bool areTilesLeaving = std::exchange(_animatingClear, false);
  // Emptying the list before the loop means that a callback which animates another tile cannot
  // change the list being iterated.
  for (const WeakRef<Tile>& tile : std::exchange(_animatedTiles, {})) {
    if (!tile || !tile->IsFlying()) {
      continue;
    }
    if (shouldSkipToEnd || areTilesLeaving) {  // leaving tiles are destroyed when they arrive
      tile->Settle();
    } else {
      tile->CancelFlight();
    }
  }
}

float TilesZone::Clear(ClearAnimation animation) {
  // Has to come first: it finishes off tiles still leaving from an earlier clear and resets the
  // state that is filled again below.
  InterruptAnimation();
  std::vector<Tile*> tiles = std::exchange(_tiles, {});
  int count = static_cast<int>(tiles.size());
  for (int i = 0; i < count; ++i) {
    Tile& tile = *tiles[static_cast<std::size_t>(i)];
    tile.SetCurrentZone(nullptr);
    if (animation == ClearAnimation::None) {
      tile.Destroy();
    } else {
      FlyAway(tile, i, count, animation);
    }
  }
  _animatingClear = animation != ClearAnimation::None && count > 0;
  return _animatingClear ? _presets->TilesMovementPresets.Clearing.TotalSeconds(count, animation) : 0;
}

void TilesZone::FlyAway(Tile& tile, int index, int count, ClearAnimation animation) {
  const ClearingPresets& clearing = _presets->TilesMovementPresets.Clearing;
  Pose spaceToParent = tile.ParentPose().Inverse();
  Pose target = tile.GetPose();
  // The target point is given in the coordinates of the space, but a tile's target pose is
  // relative to its parent.
  target.position = spaceToParent(clearing.TargetPoint);
  bool isFaceUp = GetSpace().IsFrontVisible(tile.WorldPose());
  if (isFaceUp) {  // face-down tiles must not turn over
    target.rotation = RandomRotation(_random);
  }
  tile.SetTargetPose(target);
  Flight flight = clearing.Animation.ToFlight(clearing.DelayOf(index, animation));
  flight.onStart = [this, index, count] { OnTileLeaving(index, count); };
  flight.onLanding = [&tile] { tile.Destroy(); };
  Animate(tile, std::move(flight));
}

}  // namespace client
