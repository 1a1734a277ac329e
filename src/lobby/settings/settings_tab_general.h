#pragma once

#include "engine/ui/controls.h"
#include "ui/widgets/text_container_with_copy.h"

namespace client {

class AppRuntimeConfig;
class IDebugConsole;
class IPlayerStorageService;
class PlayerProfileService;
class SoundsAndVibrations;

/// The first page of the settings dialog. Its vibration setting is saved only on this device.
class SettingsTabGeneral : public Component {
 public:
  SettingsTabGeneral();

 private:
  void SetVibration(bool isOn);

  Inject<AppRuntimeConfig> _config;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<SoundsAndVibrations> _sounds;
  InjectOptional<IDebugConsole> _debugConsole;
  Child<TextContainerWithCopy> _playerId{"playerId"};
  Child<TextContainerWithCopy> _appVersion{"appVersion"};
  Child<Toggle> _vibration{"vibration"};
};

}  // namespace client
