/*
 * Binds a slider and two buttons to the stored volume. All three end in SetVolume, which applies
 * the volume, moves the slider, stores the value and marks the setting as changed. The volume is a
 * whole number, with 0 and 100 as the values of the buttons.
 */
#include "sound_settings_controller.h"

#include "data/client_settings.h"
#include "runtime/iplayer_storage_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

SoundSettingsController::SoundSettingsController() {
  constexpr int MaxVolume = 100;
  _soundVolume->SetWithoutNotifying(static_cast<float>(_playerStorage->PlayerSave().SoundVolume));
  _soundVolume->ChangeFinished.Add(this, [this] {
    _sounds->Play(SoundType::SoundSliderChanged);  // not in SetVolume, because the buttons have a ClickSound
    // A slider at 62.7 gives 62, because the conversion drops the fraction.
    SetVolume(static_cast<int>(_soundVolume->Value()));
  });
  Child<Button>("soundOff")->Clicked.Add(this, [this] { SetVolume(0); });
  Child<Button>("soundOn")->Clicked.Add(this, [this] { SetVolume(MaxVolume); });
}

void SoundSettingsController::SetVolume(int volume) {
  constexpr int VibrationMilliseconds = 100;
  _sounds->Vibrate(VibrationMilliseconds, device::VibrationStyle::Light);
  _sounds->SetVolume(volume);
  // Needed for the buttons, and moves a released slider to the whole number that is stored.
  _soundVolume->SetWithoutNotifying(static_cast<float>(volume));
  _playerStorage->Set(&data::PlayerSave::SoundVolume, volume);
  MarkChanged();
}

std::string SoundSettingsController::Key() const { return data::SoundClientSettings().Key; }

}  // namespace client
