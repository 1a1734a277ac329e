#include "cards_movement_presets.h"

namespace client {

namespace {

const MovementPreset Usual;

const MovementPreset& FindPreset(const std::vector<MovementPreset>& presets, auto fits) {
  auto found = std::ranges::find_if(presets, fits);
  return found == presets.end() ? Usual : *found;
}

}  // namespace

Flight MovementPreset::ToFlight(float delay) const {
  return {.seconds = MoveDuration,
          .way = Course{.move = MoveEasing, .turn = RotationEasing, .scale = ScaleEasing, .lift = Lift},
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
