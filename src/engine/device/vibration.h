#pragma once

#include <vector>

#include "engine/core/object.h"
#include "engine/core/task.h"

using SDL_Haptic = struct _SDL_Haptic;

namespace device {

/// The strength and rhythm of a vibration. Heavy through Soft feel like an impact; Error, Success and Warning signal a
/// result.
enum class VibrationStyle { Heavy, Medium, Light, Rigid, Soft, Error, Success, Warning };

/// Vibrates a gamepad or phone, directly or through a system service. Does nothing if there is no motor.
class Vibration : public core::Service {
 public:
  Vibration() = default;
  ~Vibration() override;

  virtual void Vibrate(int milliseconds, VibrationStyle style);

  /// Vibrates just long enough to feel like a tap. Does nothing if the motor is too slow for that.
  virtual void VibrateBriefly(VibrationStyle style);

  /// `strength` ranges from 0 to 1.
  struct Beat {
    double strength;
    unsigned milliseconds;
  };

  static std::vector<Beat> RhythmOf(VibrationStyle style, int milliseconds);

 private:
  bool FindMotor();
  void CloseMotor();
  bool PlayBeat(const Beat& beat) const;
  core::Task<> PlayOnMotor(std::vector<Beat> rhythm);
  core::Task<> PlayOnSystemService(std::vector<Beat> rhythm);

  SDL_Haptic* _motor = nullptr;
  core::CancellationSource _cancellation;
  bool _hasSystemService = true;  // false after it has failed to respond
};

}  // namespace device
