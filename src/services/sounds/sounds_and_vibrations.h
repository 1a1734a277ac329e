#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "engine/device/vibration.h"

namespace sound {
class Player;
}  // namespace sound

namespace client {

enum class SoundType;
class IPlayerStorageService;

/// Plays sounds at the volume that the player has set, and makes the device vibrate if the player has enabled
/// vibration.
class SoundsAndVibrations : public Service {
 public:
  /// Applies the saved volume. Must be called after the player's saved settings have been loaded.
  void Start();

  void Play(SoundType type, float volumeScale = 1);
  void PlayDelayedSound(SoundType type, double delaySeconds);
  void Stop();

  void PlayMusic(SoundType type);
  void StopMusic();

  /// The volume, from 0 to 100.
  int Volume() const { return _volume; }
  void SetVolume(int volume);

  void Vibrate(int milliseconds, device::VibrationStyle style);

  /// Vibrates very briefly in response to a touch, if the device supports that.
  void VibrateBriefly(device::VibrationStyle style);

 private:
  Inject<IPlayerStorageService> _playerStorageService;
  Inject<sound::Player> _player;
  InjectOptional<device::Vibration> _vibration;
  int _volume = 100;
};

}  // namespace client
