#include "game_table.h"

#include "services/configs/presets_service.h"

namespace client {

void GameTable::UpdateTableColor(const std::string& presetId) {
  if (std::exchange(_lastPreset, presetId) != presetId) {
    const data::TablePreset& preset = _presets->GamePresets.GetTablePreset(presetId);
    _background->SetFill(preset.BackgroundColor);
    constexpr float EdgeDarkening = 0.5f;  // how much the felt darkens towards its edge
    Colour edgeColour = draw::Mix(preset.TableGlowColor, preset.BackgroundColor, EdgeDarkening);
    _felt->SetFill(draw::Fill::Radial(preset.TableGlowColor, edgeColour));
    UpdateSpecificTableColor(presetId);
  }
}

}  // namespace client
