/*
 * Shows the player ID and the app version with texts that can be copied, and binds the vibration
 * toggle to player storage. The toggle gets its stored value before the handler is added, and
 * later changes go through SetVibration.
 */
#include "settings_tab_general.h"

#include <fmt/format.h>

#include "data/player_save.h"
#include "runtime/app_runtime_config.h"
#include "runtime/idebug_console.h"
#include "runtime/iplayer_storage_service.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "util/result_keys.h"

namespace client {

SettingsTabGeneral::SettingsTabGeneral() {
  _playerId->ShowPlayerId(_playerProfileService->PlayerProfile().Id);
  // Version 1.2 with build number 345 is shown as "1.2 (345)".
  _appVersion->SetText(fmt::format("{} ({})", AppRuntimeConfig::GetVersion(), _config->Profile().BuildNum),
                       ResultKeys::GameVersionCopied);
  _vibration->SetWithoutNotifying(_playerStorage->PlayerSave().VibrationEnabled);
  _vibration->Changed.Add(this, &SettingsTabGeneral::SetVibration);
  // The debug console is optional, so its button is connected only if there is one.
  if (_debugConsole) {
    Child<Button>("debugPanelCheat")->Clicked.Add(this, [this] { _debugConsole->CheatButtonClicked(); });
  }
}

void SettingsTabGeneral::SetVibration(bool isOn) {
  constexpr int VibrationMilliseconds = 200;
  _playerStorage->Set(&data::PlayerSave::VibrationEnabled, isOn);
  _sounds->Vibrate(VibrationMilliseconds, device::VibrationStyle::Medium);
}

}  // namespace client
