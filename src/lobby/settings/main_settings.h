#pragma once

#include "client_settings_component.h"
#include "engine/ui/controls.h"
#include "ui/widgets/dropdown_picker.h"
#include "ui/widgets/text_container_with_copy.h"

namespace data {
struct LegalDocumentsConfig;
struct LocalizationLanguage;
}  // namespace data

namespace client {

class AppRuntimeConfig;
class ClientSettingsService;
class ConfigsKeeper;
class IDebugConsole;
class IPlayerStorageService;
class LocalizationService;
class PlayerProfileService;
class SoundsAndVibrations;

/// The first page of the settings. What it has of its own stays on the device.
class SettingsTabGeneral : public Component {
 public:
  SettingsTabGeneral();

 private:
  void SetVibration(bool isOn);

  Inject<AppRuntimeConfig> _config;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<SoundsAndVibrations> _sounds;
  InjectIfAny<IDebugConsole> _debugConsole;
  Child<TextContainerWithCopy> _playerId{"playerId"};
  Child<TextContainerWithCopy> _appVersion{"appVersion"};
  Child<Toggle> _vibration{"vibration"};
};

/// How loud everything is, once the finger has left the slider.
class SoundSettingsController : public ClientSettingsComponent {
 public:
  SoundSettingsController();

  void SaveSettings() override;

 private:
  void SetVolume(int volume);

  Inject<IPlayerStorageService> _playerStorage;
  Inject<SoundsAndVibrations> _sounds;
  Inject<ClientSettingsService> _clientSettings;
  Child<Slider> _soundVolume{"soundVolume"};
};

/// The languages that the server offers. Without any there is nothing to choose, and nothing to see.
class LanguageTogglesController : public ClientSettingsComponent {
 public:
  LanguageTogglesController();

  void SaveSettings() override;

 private:
  const std::vector<data::LocalizationLanguage>& Languages() const;
  void Refresh();

  Inject<LocalizationService> _localization;
  Inject<ClientSettingsService> _clientSettings;
  Inject<ConfigsKeeper> _configsKeeper;
  Child<DropdownPicker> _languages{"languages"};
};

/// The pages of the company, in the browser.
class LinksSettingsController : public Component {
 public:
  LinksSettingsController();

 private:
  Inject<ConfigsKeeper> _configsKeeper;
};

}  // namespace client
