#include "game_table.h"

#include "services/configs/presets_service.h"

namespace client {

void GameTable::UpdateTableColor(const std::string& presetId) {
  if (std::exchange(_lastPreset, presetId) != presetId) {
    const data::TablePreset& preset = _presets->GamePresets.GetTablePreset(presetId);
    _background->SetFill(preset.BackgroundColor);
    constexpr float Dimness = 0.5f;  // of the felt at its edge
    Colour edge = draw::Mix(preset.TableGlowColor, preset.BackgroundColor, Dimness);
    _felt->SetFill(draw::Fill::Radial(preset.TableGlowColor, edge));
    UpdateSpecificTableColor(presetId);
  }
}

}  // namespace client
