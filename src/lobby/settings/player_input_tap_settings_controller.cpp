/*
 * Keeps a toggle and a group of choices in step with one stored value, where None means off. Both
 * controls go through Choose, which must store the value before Show reads it back.
 */
#include "player_input_tap_settings_controller.h"

#include "engine/json/enumerator.h"

namespace client {

PlayerInputTapSettingsController::PlayerInputTapSettingsController() {
  using enum data::PlayerInputTapSettings;
  // Turning the toggle on starts from OneTap, because None has overwritten any earlier choice.
  _tapToggle->Changed.Add(this, [this](bool isOn) { Choose(isOn ? OneTap : None); });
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
  data::PlayerInputTapSettings tap = _playerStorage->PlayerSave().PlayerInputTapSettings;
  bool isOn = tap != data::PlayerInputTapSettings::None;
  _tapToggle->SetWithoutNotifying(isOn);
  // With None the group is left as it was and only stops reacting to touch.
  if (isOn) {
    _tapSettings->SetWithoutNotifying(json::NameOf(tap));
  }
  _tapSettings->GetNode().SetTouchable(isOn);
  _animator->Set("OpenSubmenu", isOn);
}

}  // namespace client
