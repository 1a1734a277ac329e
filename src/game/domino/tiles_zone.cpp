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
  std::erase_if(_animatedTiles, [&](const WeakRef<Tile>& animatedTile) { return animatedTile.Get() == &tile; });
  tile.SetCurrentZone(nullptr);
  tile.CancelFlight();
}

void TilesZone::Animate(Tile& tile, Flight flight) {
  _animatedTiles.emplace_back(&tile);
  tile.Fly(std::move(flight));
}

bool TilesZone::Animating() const {
  return std::ranges::any_of(_animatedTiles, [](const WeakRef<Tile>& tile) { return tile && tile->IsFlying(); });
}

void TilesZone::InterruptAnimation(bool complete) {
  bool shouldSettle = std::exchange(_animatingClear, false) || complete;
  for (const WeakRef<Tile>& tile : std::exchange(_animatedTiles, {})) {
    if (tile && tile->IsFlying()) {
      shouldSettle ? tile->Settle() : tile->CancelFlight();
    }
  }
}

float TilesZone::Clear(bool animate, bool skipDelay) {
  InterruptAnimation(false);
  const TilesClearing& clearing = _presets->TilesMovementPresets.Clearing;
  int count = GetTileCount();
  float delay = skipDelay ? 0 : clearing.StartDelay;
  int index = 0;
  for (Tile* tile : std::exchange(_tiles, {}) | std::views::reverse) {
    tile->SetCurrentZone(nullptr);
    if (!animate) {
      tile->Destroy();
      continue;
    }
    Vector target = tile->ParentPose().Inverse()(clearing.TargetPoint);    // a dragged tile has another parent
    bool isFrontVisible = GetSpace().IsFrontVisible(tile->PoseInSpace());  // hidden tiles must not turn over
    tile->SetTargetPose(
        {target, isFrontVisible ? RandomRotation(_random) : tile->GetPose().rotation, tile->GetPose().scale});
    Flight flight = clearing.Animation.ToFlight(delay);
    flight.onStart = [this, index, count] { OnTileLeaving(index, count); };
    flight.onLanding = [tile] { tile->Destroy(); };
    Animate(*tile, std::move(flight));
    delay += clearing.DelayPerTile;
    ++index;
  }
  _animatingClear = index > 0;
  return index > 0 ? clearing.TotalSeconds(count, skipDelay) : 0;
}

}  // namespace client
