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

/// Plays all sounds as loud as the player likes it, and lets the device vibrate if the player does.
class SoundsAndVibrations : public Service {
 public:
  /// Takes the volume from the player's save, once that is loaded.
  void Start();

  void Play(SoundType type, float volumeScale = 1);
  void PlayDelayedSound(SoundType type, double delaySeconds);
  void Stop();

  void PlayMusic(SoundType type);
  void StopMusic();

  /// From 0 to 100.
  int Volume() const { return _volume; }
  void SetVolume(int volume);

  void Vibrate(int milliseconds, device::VibrationStyle style);

  /// Goes with a touch, where the device has such short ones.
  void Pulse(device::VibrationStyle style);

 private:
  Inject<IPlayerStorageService> _playerStorageService;
  Inject<sound::Player> _player;
  InjectIfAny<device::Vibration> _vibration;
  int _volume = 100;
};

}  // namespace client
