/*
 * Shows the stored tile colour in a group of toggles, and stores, announces and sends each new
 * choice.
 */
#include "domino_color_choice.h"

#include "services/saves/client_settings_service.h"

namespace client {

DominoColorChoice::DominoColorChoice() {
  bool isColorful = _playerStorage->Value().TilesColor == "colorful";  // otherwise, the tiles are black
  _toggles->SetWithoutNotifying(isColorful ? "colorful" : "black");
  _toggles->Changed.Add(this, &DominoColorChoice::Choose);
}

void DominoColorChoice::Choose(const std::string& color) {
  // Stored first, so that a listener of SettingsChanged that reads the storage finds the new
  // colour.
  _playerStorage->Set(&data::DominoPlayerSave::TilesColor, color);
  SettingsChanged.Raise();
  Start(_clientSettings->Save(_clientSettings->GameKey()));
}

}  // namespace client
