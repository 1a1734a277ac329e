#include "domino_color_choice.h"

#include "services/saves/client_settings_service.h"

namespace client {

DominoColorChoice::DominoColorChoice() {
  bool isBlack = _playerStorage->Value().TilesColor == "black";
  _toggles->SetWithoutNotifying(isBlack ? "black" : "colorful");
  _toggles->Changed.Add(this, &DominoColorChoice::Choose);
}

void DominoColorChoice::Choose(const std::string& color) {
  _playerStorage->Set(&data::DominoPlayerSave::TilesColor, color);
  SettingsChanged.Raise();
  Start(_clientSettings->Save(_clientSettings->GameKey()));
}

}  // namespace client
