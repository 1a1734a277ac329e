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

bool HandTilesZone::RemoveTile(Tile& tile) {
  bool isInterrupted = Animating();
  InterruptAnimation(false);
  Remove(tile);
  tile.SetUsableAppearance(true);
  tile.SetSelectionModeDimVisible(false);
  Arrange();
  OnTilesUpdated();
  return isInterrupted;
}

void HandTilesZone::Arrange() {
  for (int i = 0; i < GetTileCount(); ++i) {
    Tile& tile = *_tiles[static_cast<std::size_t>(i)];
    if (tile.GetNode().Parent() == &GetNode()) {
      tile.SetTargetPose(GetTilePose(i));
    }
  }
}

float HandTilesZone::AnimateDealing() {
  InterruptAnimation(false);
  const TilesDealing& dealing = _presets->TilesMovementPresets.Dealing;
  int count = GetTileCount();
  for (int i = 0; i < count; ++i) {
    Tile& tile = *_tiles[static_cast<std::size_t>(i)];
    Pose pose = tile.TargetPose();
    float rowX = pose.position.x * dealing.StartScale;
    pose.position.x = rowX + _visibleWidth;
    pose.position.y += pose.scale * tile.GetNode().Size(Height) * dealing.StartYOffsetInTileSizes;
    pose.scale *= dealing.StartScale;
    tile.SetPose(pose);
    Animate(tile, dealing.ToFlight(i, count, rowX));
  }
  return count > 0 ? dealing.TotalSeconds(count) : 0;
}

float HandTilesZone::RevealTiles(Colour colour, float delay) {
  InterruptAnimation(false);
  bool isResting = std::ranges::all_of(_tiles, [this](const Tile* tile) {
    return tile->IsSettled() && tile->GetNode().Parent() == &GetNode();  // false if it is being dragged or gliding back
  });
  _revealMode = true;
  Arrange();
  OnTilesUpdated();
  const TilesReveal& reveal = _presets->TilesMovementPresets.Reveal;
  int count = GetTileCount();
  for (int i = 0; i < count; ++i) {
    Tile& tile = *_tiles[static_cast<std::size_t>(i)];
    tile.SetUsableAppearance(true);
    tile.SetSelectionModeDimVisible(false);
    Animate(tile, {.seconds = reveal.Duration,
                   .trajectory =
                       Trajectory{
                           .positionEasing = reveal.Curve, .rotationEasing = reveal.Curve, .scaleEasing = reveal.Curve},
                   .delay = delay + reveal.DelayPerTile * static_cast<float>(GetRevealOrder(i)),
                   .staysDuringDelay = isResting,  // otherwise a moving tile would freeze in mid-air
                   .onStart = [this] { _sounds->Play(SoundType::DominoRevealTile); },
                   .onLanding = [this, &tile, colour] { ShowPipSum(tile, colour); }});
  }
  return count > 0 ? reveal.TotalSeconds(count) : 0;
}

/// Shows the pip sum at the lower edge of the tile, upright even if the tile is rotated.
void HandTilesZone::ShowPipSum(Tile& tile, Colour colour) const {
  constexpr float RelativeScale = 1.4f;  // relative to the tile
  auto& sum = Make<TileSum>(tile.GetNode());
  Rotation upright = tile.TargetPose().rotation.Inverse();
  sum.SetPose({upright({0, tile.GetNode().Size(Height) / 2, 0}), upright, RelativeScale});
  sum.SetOrder(1);
  sum.SetSum(tile.Values().Sum(), colour);
}

float HandTilesZone::Clear(bool animate, bool skipDelay) {
  _revealMode = false;
  for (const Tile* tile : _tiles) {
    if (auto* sum = tile->GetNode().FindDescendant<TileSum>()) {
      sum->Destroy();
    }
  }
  float seconds = TilesZone::Clear(animate, skipDelay);
  OnTilesUpdated();
  return seconds;
}

}  // namespace client
