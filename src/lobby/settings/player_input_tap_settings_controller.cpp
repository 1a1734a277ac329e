#include "player_input_tap_settings_controller.h"

#include "engine/json/enumerator.h"

namespace client {

PlayerInputTapSettingsController::PlayerInputTapSettingsController() {
  using enum data::PlayerInputTapSettings;
  _tap->Changed.Add(this, [this](bool isOn) { Choose(isOn ? OneTap : None); });
  _tapSettings->Changed.Add(
      this, [this](const std::string& name) { Choose(json::ValueOf<data::PlayerInputTapSettings>(name)); });
  Show();
}

void PlayerInputTapSettingsController::Choose(data::PlayerInputTapSettings tap) {
  _playerStorage->Set(&data::PlayerSave::PlayerInputTapSettings, tap);
  Show();
  SettingsChanged.Raise();
}

void PlayerInputTapSettingsController::Show() {
  data::PlayerInputTapSettings tap = _playerStorage->Saved().PlayerInputTapSettings;
  bool isOn = tap != data::PlayerInputTapSettings::None;
  _tap->SetQuietly(isOn);
  if (isOn) {
    _tapSettings->SetQuietly(json::NameOf(tap));
  }
  _tapSettings->GetNode().SetTouched(isOn);
  _animator->Set("OpenSubmenu", isOn);
}

}  // namespace client
