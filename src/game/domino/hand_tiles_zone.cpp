#include "hand_tiles_zone.h"

#include "domino_presets_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void HandTilesZone::TakeTile(Tile& tile) {
  Insert(tile, IndexFor(tile));
  Arrange();
}

void HandTilesZone::AddTiles(const std::vector<Tile*>& tiles) {
  for (Tile* tile : tiles) {
    Insert(*tile, IndexFor(*tile));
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
      tile.SetGoal(PlaceOf(i));
    }
  }
}

float HandTilesZone::AnimateDealing() {
  InterruptAnimation(false);
  const TilesDealing& dealing = _presets->TilesMovementPresets.Dealing;
  int count = GetTileCount();
  for (int i = 0; i < count; ++i) {
    Tile& tile = *_tiles[static_cast<std::size_t>(i)];
    Pose pose = tile.Goal();
    float middle = pose.position.x * dealing.StartScale;
    pose.position.x = middle + _visibleWidth;
    pose.position.y += pose.scale * tile.GetNode().Size(Height) * dealing.StartYOffsetInTileSizes;
    pose.scale *= dealing.StartScale;
    tile.SetPose(pose);
    Animate(tile, dealing.ToFlight(i, count, middle));
  }
  return count > 0 ? dealing.TimeFor(count) : 0;
}

float HandTilesZone::RevealTiles(Colour colour, float delay) {
  InterruptAnimation(false);
  bool isResting = std::ranges::all_of(_tiles, [this](const Tile* tile) {
    return tile->IsSettled() && tile->GetNode().Parent() == &GetNode();  // or else a finger has it, or had it just now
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
                   .way = Course{.move = reveal.Curve, .turn = reveal.Curve, .scale = reveal.Curve},
                   .delay = delay + reveal.DelayPerTile * static_cast<float>(RevealRankOf(i)),
                   .staysUntilThen = isResting,  // or one would hang in the air, or lie small among the others
                   .onStart = [this] { _sounds->Play(SoundType::DominoRevealTile); },
                   .onLanding = [this, &tile, colour] { MakeSum(tile, colour); }});
  }
  return count > 0 ? reveal.TimeFor(count) : 0;
}

/// On the lower edge of its tile, and upright even if that is not.
void HandTilesZone::MakeSum(Tile& tile, Colour colour) const {
  constexpr float Size = 1.4f;  // to that of the tile
  auto& sum = Make<TileSum>(tile.GetNode());
  Rotation upright = tile.Goal().rotation.Inverse();
  sum.SetPose({upright({0, tile.GetNode().Size(Height) / 2, 0}), upright, Size});
  sum.SetOrder(1);
  sum.SetSum(tile.Values().Sum(), colour);
}

float HandTilesZone::Clear(bool animate, bool skipDelay) {
  _revealMode = false;
  for (const Tile* tile : _tiles) {
    if (auto* sum = tile->GetNode().FindBelow<TileSum>()) {
      sum->Destroy();
    }
  }
  float seconds = TilesZone::Clear(animate, skipDelay);
  OnTilesUpdated();
  return seconds;
}

}  // namespace client
