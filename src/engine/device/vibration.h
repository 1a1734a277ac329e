#pragma once

#include <vector>

#include "engine/core/object.h"
#include "engine/core/task.h"

using SDL_Haptic = struct _SDL_Haptic;

namespace device {

/// How strong it feels, and in which rhythm: how hard a finger hits something, or how something has ended.
enum class VibrationStyle { Heavy, Medium, Light, Rigid, Soft, Error, Success, Warning };

/// Lets the motor of a gamepad or phone vibrate or, where only the system may do that, asks it to. Does nothing where
/// there is no motor.
class Vibration : public core::Service {
 public:
  Vibration() = default;
  ~Vibration() override;

  virtual void Vibrate(int milliseconds, VibrationStyle style);

  /// So short that it feels like a touch. Not every motor can do that.
  virtual void Pulse(VibrationStyle style);

  /// For so long, so strong: from 0 to 1.
  struct Beat {
    double strength;
    unsigned milliseconds;
  };

  static std::vector<Beat> RhythmOf(VibrationStyle style, int milliseconds);

 private:
  bool FindMotor();
  core::Task<> Play(std::vector<Beat> rhythm);
  core::Task<> AskSystem(std::vector<Beat> rhythm);

  SDL_Haptic* _motor = nullptr;
  core::CancellationSource _playing;
  bool _hasSystem = true;  // until it does not answer
};

}  // namespace device
