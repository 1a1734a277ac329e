/*
 * Plays a sound, a vibration and the "Like" animation once on start, then destroys the component
 * after a fixed wait.
 */
#include "tap_effect.h"

#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void TapEffect::OnStart() {
  constexpr int VibrationMs = 100;
  constexpr float Seconds = 5;  // longer than all of its animations
  _sounds->Play(SoundType::PhotoViewOnAddLikeToPhoto);
  _sounds->Vibrate(VibrationMs, device::VibrationStyle::Success);
  _animator->Fire("Like");
  Play().Wait(Seconds).Then([this] { Destroy(); });
}

}  // namespace client
