#pragma once

#include "client_settings_component.h"
#include "engine/ui/controls.h"

namespace client {

class IPlayerStorageService;
class SoundsAndVibrations;

/// The volume setting. The volume changes when the player releases the slider.
class SoundSettingsController : public ClientSettingsComponent {
 public:
  SoundSettingsController();

 private:
  std::string Key() const override;
  void SetVolume(int volume);

  Inject<IPlayerStorageService> _playerStorage;
  Inject<SoundsAndVibrations> _sounds;
  Child<Slider> _soundVolume{"soundVolume"};
};

}  // namespace client
