/*
 * Copies a league preset's picture, name and colour into the chip, and shows the arrow if isActive
 * is set.
 */
#include "league_scroll_chip.h"

#include "data/presets.h"

namespace client {

void LeagueScrollChip::SetData(const data::LeaguePreset& preset, bool isActive) {
  _icon->SetPicture(_pictures->FindPicture(preset.ImageMedium));
  _name->SetText(preset.NameKey);
  _background->SetFill(preset.Color);
  _arrow->SetActive(isActive);
}

}  // namespace client
