#include "game_table.h"

#include "services/configs/presets_service.h"

namespace client {

void GameTable::UpdateTableColor(const std::string& presetId) {
  if (std::exchange(_lastPreset, presetId) != presetId) {
    const data::TablePreset& preset = _presets->GamePresets.GetTablePreset(presetId);
    _background->SetFill(preset.BackgroundColor);
    _glow->SetFill(draw::Fill::Radial(preset.TableGlowColor, preset.TableGlowColor.Faded(0)));
    UpdateSpecificTableColor(presetId);
  }
}

}  // namespace client
