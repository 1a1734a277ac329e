/*
 * Recolours the table from a preset, first the shared background and felt, then whatever the
 * derived table adds. A repeated preset id is skipped.
 */
#include "game_table.h"

#include "services/configs/presets_service.h"

namespace client {

void GameTable::UpdateTableColor(const std::string& presetId) {
  constexpr float EdgeDarkening = 0.5f;  // how much the felt darkens towards its edge
  if (presetId == _lastPreset) {
    return;
  }
  _lastPreset = presetId;
  const data::TablePreset& preset = _presets->GamePresets.GetTablePreset(presetId);
  // At 0.5 the edge is halfway between the glow and the background colour.
  Colour edgeColour = draw::Mix(preset.TableGlowColor, preset.BackgroundColor, EdgeDarkening);
  _background->SetFill(preset.BackgroundColor);
  _felt->SetFill(draw::Fill::Radial(preset.TableGlowColor, edgeColour));
  UpdateSpecificTableColor(presetId);
}

}  // namespace client
