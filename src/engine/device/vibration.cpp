/*
 * Turns a style and a duration into timed beats and plays them on the first SDL haptic device that
 * can rumble. Without such a device, the beats go to a D-Bus service, called on a worker thread
 * because the call blocks. The motor is searched for before each vibration, kept once found and
 * dropped when a beat fails to play. A new rhythm on the motor cancels the previous one, and once
 * both calls to the system service have failed, it is not called again.
 */
#include "vibration.h"

#include <SDL.h>
#include <gio/gio.h>

#include "engine/core/loop.h"
#include "session_bus.h"

namespace device {

namespace {

constexpr const char* AppId = "client";

// On Linux phones, a daemon controls haptic feedback. Older versions of it only support predefined events.
constexpr SessionBusService HapticService{"org.sigxcpu.Feedback", "/org/sigxcpu/Feedback",
                                          "org.sigxcpu.Feedback.Haptic"};
constexpr SessionBusService FeedbackService{"org.sigxcpu.Feedback", "/org/sigxcpu/Feedback", "org.sigxcpu.Feedback"};

// g_variant_new consumes the builder, so nothing is left to clear. Medium for 100 ms becomes one
// beat of (0.7, 100).
GVariant* VibrateArguments(const std::vector<Vibration::Beat>& rhythm) {
  GVariantBuilder beats;
  g_variant_builder_init(&beats, G_VARIANT_TYPE("a(du)"));
  for (const Vibration::Beat& beat : rhythm) {
    g_variant_builder_add(&beats, "(du)", beat.strength, beat.milliseconds);
  }
  return g_variant_new("(sa(du))", AppId, &beats);
}

/// Returns the arguments for TriggerFeedback. The "quiet" profile turns off the sound of the event.
GVariant* ButtonPressedArguments() {
  GVariantBuilder hints;
  g_variant_builder_init(&hints, G_VARIANT_TYPE("a{sv}"));
  g_variant_builder_add(&hints, "{sv}", "profile", g_variant_new_string("quiet"));
  return g_variant_new("(ssa{sv}i)", AppId, "button-pressed", &hints, -1);
}

}  // namespace

// Splits the duration by fractions and rounds each beat down. Error for 400 ms gives 100, 50, 100,
// 50 and 100; for 20 ms it gives 5, 2, 5, 2 and 5, which is 1 ms short.
std::vector<Vibration::Beat> Vibration::RhythmOf(VibrationStyle style, int milliseconds) {
  auto durationOf = [milliseconds](double fraction) { return static_cast<unsigned>(milliseconds * fraction); };
  switch (style) {
    case VibrationStyle::Heavy:
      return {{1, durationOf(1)}};
    case VibrationStyle::Medium:
      return {{0.7, durationOf(1)}};
    case VibrationStyle::Light:
      return {{0.4, durationOf(1)}};
    case VibrationStyle::Rigid:
      return {{1, durationOf(0.4)}};
    case VibrationStyle::Soft:
      return {{0.2, durationOf(0.3)}, {0.5, durationOf(0.4)}, {0.2, durationOf(0.3)}};
    case VibrationStyle::Error:
      return {{1, durationOf(0.25)},
              {0, durationOf(0.125)},
              {1, durationOf(0.25)},
              {0, durationOf(0.125)},
              {1, durationOf(0.25)}};
    case VibrationStyle::Success:
      return {{0.5, durationOf(0.3)}, {0, durationOf(0.2)}, {1, durationOf(0.5)}};
    case VibrationStyle::Warning:
      return {{1, durationOf(0.5)}, {0, durationOf(0.2)}, {0.5, durationOf(0.3)}};
  }
  return {};
}

Vibration::~Vibration() {
  CloseMotor();
  if (SDL_WasInit(SDL_INIT_HAPTIC)) {
    SDL_QuitSubSystem(SDL_INIT_HAPTIC);
  }
}

/// Searches again on every call until a motor is found, because a gamepad may be connected at any time.
bool Vibration::FindMotor() {
  if (!SDL_WasInit(SDL_INIT_HAPTIC)) {
    SDL_InitSubSystem(SDL_INIT_HAPTIC);
  }
  // Stops at the first device that can rumble. One that cannot is closed, which resets _motor and
  // lets the loop go on.
  for (int i = 0; !_motor && i < SDL_NumHaptics(); ++i) {
    _motor = SDL_HapticOpen(i);
    if (_motor && SDL_HapticRumbleInit(_motor) != 0) {
      CloseMotor();
    }
  }
  return _motor;
}

// Resets the pointer too, so a second call does nothing and FindMotor searches again.
void Vibration::CloseMotor() {
  if (_motor) {
    SDL_HapticClose(std::exchange(_motor, nullptr));
  }
}

void Vibration::Vibrate(int milliseconds, VibrationStyle style) {
  std::vector<Beat> rhythm = RhythmOf(style, milliseconds);
  if (FindMotor()) {
    Start(PlayOnMotor(rhythm));
  } else {
    Start(PlayOnSystemService(rhythm));
  }
}

void Vibration::VibrateBriefly(VibrationStyle style) {
  constexpr int Milliseconds = 20;
  if (!FindMotor()) {  // motors that SDL can control are too slow for such a short pulse
    Start(PlayOnSystemService(RhythmOf(style, Milliseconds)));
  }
}

bool Vibration::PlayBeat(const Beat& beat) const {
  return SDL_HapticRumblePlay(_motor, static_cast<float>(beat.strength), beat.milliseconds) == 0;
}

core::Task<> Vibration::PlayOnMotor(std::vector<Beat> rhythm) {
  _cancellation.Cancel();  // ends the previous vibration
  // A cancelled source would also stop the new rhythm, so it is replaced.
  _cancellation = core::CancellationSource();
  core::CancellationToken token = _cancellation;
  for (const Beat& beat : rhythm) {
    // A pause is only waited for, since the beat before it has run out by then.
    bool isPause = beat.strength == 0;
    if (!isPause && !PlayBeat(beat)) {  // the gamepad was disconnected
      CloseMotor();
      co_return;
    }
    co_await core::Delay(beat.milliseconds / 1000.0, token);
  }
}

core::Task<> Vibration::PlayOnSystemService(std::vector<Beat> rhythm) {
  if (_hasSystemService) {
    // The predefined event is tried only if Vibrate fails. If both fail, the flag stays false and
    // later calls do nothing.
    _hasSystemService = co_await core::RunOnWorker([rhythm] {
      return CallSessionBus(HapticService, "Vibrate", VibrateArguments(rhythm)) ||
             CallSessionBus(FeedbackService, "TriggerFeedback", ButtonPressedArguments());
    });
  }
}

}  // namespace device
