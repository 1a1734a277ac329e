#pragma once

#include "client_settings_component.h"
#include "engine/ui/controls.h"

namespace client {

class ClientSettingsService;
class IPlayerStorageService;
class SoundsAndVibrations;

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

}  // namespace client
