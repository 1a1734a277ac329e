/*
 * Connects the toggles of the game settings to the player's saves. Each setting first shows its
 * stored value; when the player changes it, the setting stores the new value and then raises
 * SettingsChanged. SettingsTabGameplay listens to the settings below its node and marks the group
 * as changed, while DominoColorChoice also starts saving by itself.
 */
#include "game_settings.h"

#include "services/configs/client_settings_service.h"

namespace client {

SettingsTabGameplay::SettingsTabGameplay() {
  // The settings must already be below the node at this point, since the search runs only once.
  GetNode().ForEachBelow<GameSetting>(
      [this](GameSetting& setting) { setting.SettingsChanged.Add(this, [this] { MarkChanged(); }); });
}

void SettingsTabGameplay::SaveSettings() { Start(_clientSettings->SaveGameSettings()); }

PlayerInputTapSettingsController::PlayerInputTapSettingsController() {
  using enum data::PlayerInputTapSettings;
  // Switching taps off stores None over the earlier mode, so switching them on again starts from
  // OneTap, whatever was chosen before.
  _tap->Changed.Add(this, [this](bool isOn) { Choose(isOn ? OneTap : None); });
  _tapSettings->Changed.Add(
      this, [this](const std::string& name) { Choose(json::ValueOf<data::PlayerInputTapSettings>(name)); });
  Show();
}

void PlayerInputTapSettingsController::Choose(data::PlayerInputTapSettings tap) {
  _playerStorage->Set(&data::PlayerSave::PlayerInputTapSettings, tap);
  // Show reads the mode back from the storage, so it has to follow Set.
  Show();
  SettingsChanged.Raise();
}

void PlayerInputTapSettingsController::Show() {
  data::PlayerInputTapSettings tap = _playerStorage->Saved().PlayerInputTapSettings;
  bool isOn = tap != data::PlayerInputTapSettings::None;
  // Show also runs as part of Choose, which the Changed handlers call, so a setter that raised
  // Changed could lead back into Choose.
  _tap->SetQuietly(isOn);
  if (isOn) {
    _tapSettings->SetQuietly(json::NameOf(tap));
  }
  _tapSettings->GetNode().SetTouched(isOn);
  _animator->Set("OpenSubmenu", isOn);
}

PlayerInputTableNotificationsController::PlayerInputTableNotificationsController() {
  // The save holds the opposite of the toggle: false shows as on, and switching the toggle off
  // stores true.
  _tableNotifications->SetQuietly(!_playerStorage->Saved().TableNotificationsDisabled);
  _tableNotifications->Changed.Add(this, [this](bool isOn) {
    _playerStorage->Set(&data::PlayerSave::TableNotificationsDisabled, !isOn);
    SettingsChanged.Raise();
  });
}

DominoColorChoice::DominoColorChoice() {
  // Any stored value other than "black" selects the colorful toggle.
  _toggles->SetQuietly(_playerStorage->Value().TilesColor == "black" ? "black" : "colorful");
  _toggles->Changed.Add(this, &DominoColorChoice::Choose);
}

void DominoColorChoice::Choose(const std::string& color) {
  _playerStorage->Set(&data::DominoPlayerSave::TilesColor, color);
  SettingsChanged.Raise();
  Start(_clientSettings->SaveGameSettings());
}

}  // namespace client
