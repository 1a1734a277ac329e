#include "hand_tiles_zone.h"

#include "domino_presets_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void HandTilesZone::InsertTile(Tile& tile) {
  Insert(tile, GetInsertionIndex(tile));
  Arrange();
}

void HandTilesZone::AddTiles(const std::vector<Tile*>& tiles) {
  for (Tile* tile : tiles) {
    Insert(*tile, GetInsertionIndex(*tile));
  }
  Arrange();
  std::ranges::for_each(_tiles, &Tile::Settle);
  OnTilesUpdated();
}

void HandTilesZone::RemoveTile(Tile& tile) {
  InterruptAnimation();
  Remove(tile);
  tile.SetUsableAppearance(true);
  tile.SetSelectionModeDimVisible(false);
  Arrange();
  OnTilesUpdated();
}

void HandTilesZone::Arrange() {
  for (int i = 0; i < GetTileCount(); ++i) {
    Tile& tile = GetTile(i);
    if (!IsDragged(tile)) {
      tile.SetTargetPose(GetTilePose(i));
    }
  }
}

/// The tiles first slide in from the right as a small row above the hand. Then one after another grows and drops into
/// its place.
float HandTilesZone::AnimateDealing() {
  InterruptAnimation();
  const DealingPresets& dealing = _presets->TilesMovementPresets.Dealing;
  int count = GetTileCount();
  for (int i = 0; i < count; ++i) {
    Tile& tile = GetTile(i);
    Pose start = tile.TargetPose();
    float slideTargetX = start.position.x * dealing.StartScale;
    start.position.x = slideTargetX + _visibleWidth;
    start.position.y += start.scale * tile.GetNode().Size(Height) * dealing.StartYOffsetInTileSizes;
    start.scale *= dealing.StartScale;
    tile.SetPose(start);
    Animate(tile, dealing.ToFlight(i, count, slideTargetX));
  }
  return count > 0 ? dealing.TotalSeconds(count) : 0;
}

float HandTilesZone::RevealTiles(Colour colour, float delay) {
  InterruptAnimation();
  bool areTilesAtRest =
      std::ranges::all_of(_tiles, [this](const Tile* tile) { return tile->IsSettled() && !IsDragged(*tile); });
  _revealMode = true;
  Arrange();
  OnTilesUpdated();
  const RevealPresets& reveal = _presets->TilesMovementPresets.Reveal;
  Trajectory trajectory{.positionEasing = reveal.Curve, .rotationEasing = reveal.Curve, .scaleEasing = reveal.Curve};
  int count = GetTileCount();
  for (int i = 0; i < count; ++i) {
    Tile& tile = GetTile(i);
    tile.SetUsableAppearance(true);
    tile.SetSelectionModeDimVisible(false);
    Flight flight{.seconds = reveal.Duration, .trajectory = trajectory};
    flight.delay = delay + reveal.DelayPerTile * static_cast<float>(GetRevealOrder(i));
    flight.holdsPoseDuringDelay = areTilesAtRest;  // otherwise a moving tile would freeze in mid-air
    flight.onStart = [this] { _sounds->Play(SoundType::DominoRevealTile); };
    flight.onLanding = [this, &tile, colour] { ShowPipSum(tile, colour); };
    Animate(tile, std::move(flight));
  }
  return count > 0 ? reveal.TotalSeconds(count) : 0;
}

/// Shows the pip sum at the lower edge of the tile, upright even if the tile is rotated.
void HandTilesZone::ShowPipSum(Tile& tile, Colour colour) const {
  constexpr float ScaleOnTile = 1.4f;
  auto& sum = Make<TileSum>(tile.GetNode());
  Rotation upright = tile.TargetPose().rotation.Inverse();
  Vector lowerEdge = upright({0, tile.GetNode().Size(Height) / 2, 0});
  sum.SetPose({lowerEdge, upright, ScaleOnTile});
  sum.SetOrder(1);
  sum.SetSum(tile.Values().Sum(), colour);
}

float HandTilesZone::Clear(ClearAnimation animation) {
  _revealMode = false;
  for (const Tile* tile : _tiles) {
    if (auto* sum = tile->GetNode().FindInTree<TileSum>()) {
      sum->Destroy();
    }
  }
  std::ranges::reverse(_tiles);  // the tiles leave to the right, so the last one has to go first
  float seconds = TilesZone::Clear(animation);
  OnTilesUpdated();
  return seconds;
}

}  // namespace client
