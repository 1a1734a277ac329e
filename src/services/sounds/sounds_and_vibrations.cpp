/*
 * Turns sound types into clip names for the player, and logs an error when the player has no such
 * clip. The saved volume reaches the player only through Start, while the vibration setting is
 * read again at each request, so a change to it takes effect with the next one.
 */
#include "sounds_and_vibrations.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/json/enumerator.h"
#include "engine/sound/player.h"
#include "runtime/iplayer_storage_service.h"
#include "sound_type.h"

namespace client {

namespace {

// The enumerator's JSON name is also the clip name, so changing it changes which clip is looked
// up.
std::string ClipOf(SoundType type) { return std::string(json::NameOf(type)); }

void LogIfMissing(bool hasClip, SoundType type) {
  if (!hasClip) {
    LogError("Sound {0} not assigned in SoundsConfig", ClipOf(type));
  }
}

}  // namespace

void SoundsAndVibrations::Start() { SetVolume(_playerStorageService->PlayerSave().SoundVolume); }

void SoundsAndVibrations::Play(SoundType type, float volumeScale) {
  bool hasClip = _player->Play(ClipOf(type), volumeScale);
  LogIfMissing(hasClip, type);
}

void SoundsAndVibrations::PlayDelayedSound(SoundType type, double delaySeconds) {
  constexpr float FullVolume = 1;
  bool hasClip = _player->Play(ClipOf(type), FullVolume, delaySeconds);
  LogIfMissing(hasClip, type);
}

void SoundsAndVibrations::Stop() { _player->Stop(); }

void SoundsAndVibrations::PlayMusic(SoundType type) {
  bool hasClip = _player->PlayMusic(ClipOf(type));
  LogIfMissing(hasClip, type);
}

void SoundsAndVibrations::StopMusic() { _player->StopMusic(); }

void SoundsAndVibrations::SetVolume(int volume) {
  _volume = std::clamp(volume, 0, 100);
  // The cast must come before the division, since integer division would turn 45 into 0 instead of
  // 0.45. A volume of 130 was clamped to 100 above and becomes 1.
  _player->SetVolume(static_cast<float>(_volume) / 100);
}

void SoundsAndVibrations::Vibrate(int milliseconds, device::VibrationStyle style) {
  if (_vibration && _playerStorageService->PlayerSave().VibrationEnabled) {
    _vibration->Vibrate(milliseconds, style);
  }
}

void SoundsAndVibrations::VibrateBriefly(device::VibrationStyle style) {
  if (_vibration && _playerStorageService->PlayerSave().VibrationEnabled) {
    _vibration->VibrateBriefly(style);
  }
}

}  // namespace client
