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
  tile.GetNode().SetParent(GetNode(), Node::Keep::Place);
}

void TilesZone::Remove(Tile& tile) {
  std::erase(_tiles, &tile);
  std::erase_if(_animated, [&](const Ref<Tile>& animated) { return animated.Get() == &tile; });
  tile.SetCurrentZone(nullptr);
  tile.Stop();
}

void TilesZone::Animate(Tile& tile, Flight flight) {
  _animated.emplace_back(&tile);
  tile.Fly(std::move(flight));
}

bool TilesZone::Animating() const {
  return std::ranges::any_of(_animated, [](const Ref<Tile>& tile) { return tile && tile->IsFlying(); });
}

void TilesZone::InterruptAnimation(bool complete) {
  bool settles = std::exchange(_animatingClear, false) || complete;
  for (const Ref<Tile>& tile : std::exchange(_animated, {})) {
    if (tile && tile->IsFlying()) {
      settles ? tile->Settle() : tile->Stop();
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
    Vector target = tile->Around().Inverse()(clearing.TargetPoint);  // as a finger may have it
    bool isKnown = GetSpace().SeesFront(tile->ToSpace());            // or else nobody may see what it is
    tile->SetGoal({target, isKnown ? AnyRotation(_random) : tile->GetPose().rotation, tile->GetPose().scale});
    Flight flight = clearing.Animation.ToFlight(delay);
    flight.onStart = [this, index, count] { OnTileLeaves(index, count); };
    flight.onLanding = [tile] { tile->Destroy(); };
    Animate(*tile, std::move(flight));
    delay += clearing.DelayPerTile;
    ++index;
  }
  _animatingClear = index > 0;
  return index > 0 ? clearing.TimeFor(count, skipDelay) : 0;
}

}  // namespace client
