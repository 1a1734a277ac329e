/*
 * Scans the presets in order and turns a chosen one into a `Flight`. A search without a match
 * still gives a usable preset, so callers need no check.
 */
#include "cards_movement_presets.h"

namespace client {

namespace {

// Lives as long as the program, because the lookups return references to it.
const MovementPreset DefaultMovementPreset;

// The result may refer to an element of `presets`, so it must not be kept after the vector
// changes.
const MovementPreset& FindPreset(const std::vector<MovementPreset>& presets, auto predicate) {
  auto found = std::ranges::find_if(presets, predicate);
  return found == presets.end() ? DefaultMovementPreset : *found;
}

}  // namespace

Flight MovementPreset::ToFlight(float delay) const {
  return {
      .seconds = MoveDuration,
      .trajectory =
          Trajectory{
              .positionEasing = MoveEasing, .rotationEasing = RotationEasing, .scaleEasing = ScaleEasing, .lift = Lift},
      .delay = delay};
}

const MovementPreset& CardsMovementPresets::GetPreset(CardsZoneType sourceZone, CardsZoneType targetZone) const {
  return FindPreset(Presets, [=](const MovementPreset& preset) {
    return preset.SourceZone == sourceZone && preset.TargetZone == targetZone;
  });
}

const MovementPreset& CardsMovementPresets::GetPresetByTag(std::string_view tag) const {
  return FindPreset(Presets, [=](const MovementPreset& preset) { return preset.Tag == tag; });
}

}  // namespace client
