#include "vibration.h"

#include <SDL.h>
#include <gio/gio.h>

#include "engine/core/loop.h"
#include "session_bus.h"

namespace device {

namespace {

constexpr const char* Application = "client";

// Phones with Linux have a daemon for all that is felt. Older ones know only events, and how these feel.
constexpr SessionService Motor{"org.sigxcpu.Feedback", "/org/sigxcpu/Feedback", "org.sigxcpu.Feedback.Haptic"};
constexpr SessionService Events{"org.sigxcpu.Feedback", "/org/sigxcpu/Feedback", "org.sigxcpu.Feedback"};

GVariant* ToVariant(const std::vector<Vibration::Beat>& rhythm) {
  GVariantBuilder beats;
  g_variant_builder_init(&beats, G_VARIANT_TYPE("a(du)"));
  for (const Vibration::Beat& beat : rhythm) {
    g_variant_builder_add(&beats, "(du)", beat.strength, beat.milliseconds);
  }
  return g_variant_new("(sa(du))", Application, &beats);
}

/// Without the sound that may belong to it.
GVariant* ButtonPressed() {
  GVariantBuilder hints;
  g_variant_builder_init(&hints, G_VARIANT_TYPE("a{sv}"));
  g_variant_builder_add(&hints, "{sv}", "profile", g_variant_new_string("quiet"));
  return g_variant_new("(ssa{sv}i)", Application, "button-pressed", &hints, -1);
}

}  // namespace

std::vector<Vibration::Beat> Vibration::RhythmOf(VibrationStyle style, int milliseconds) {
  auto part = [milliseconds](double share) { return static_cast<unsigned>(milliseconds * share); };
  switch (style) {
    case VibrationStyle::Heavy:
      return {{1, part(1)}};
    case VibrationStyle::Medium:
      return {{0.7, part(1)}};
    case VibrationStyle::Light:
      return {{0.4, part(1)}};
    case VibrationStyle::Rigid:
      return {{1, part(0.4)}};
    case VibrationStyle::Soft:
      return {{0.2, part(0.3)}, {0.5, part(0.4)}, {0.2, part(0.3)}};
    case VibrationStyle::Error:
      return {{1, part(0.25)}, {0, part(0.125)}, {1, part(0.25)}, {0, part(0.125)}, {1, part(0.25)}};
    case VibrationStyle::Success:
      return {{0.5, part(0.3)}, {0, part(0.2)}, {1, part(0.5)}};
    case VibrationStyle::Warning:
      return {{1, part(0.5)}, {0, part(0.2)}, {0.5, part(0.3)}};
  }
  return {};
}

Vibration::~Vibration() {
  if (_motor) {
    SDL_HapticClose(_motor);
  }
  if (SDL_WasInit(SDL_INIT_HAPTIC)) {
    SDL_QuitSubSystem(SDL_INIT_HAPTIC);
  }
}

/// The one that was there the last time, or one that has come since.
bool Vibration::FindMotor() {
  if (!SDL_WasInit(SDL_INIT_HAPTIC)) {
    SDL_InitSubSystem(SDL_INIT_HAPTIC);
  }
  for (int i = 0; !_motor && i < SDL_NumHaptics(); ++i) {
    _motor = SDL_HapticOpen(i);
    if (_motor && SDL_HapticRumbleInit(_motor) != 0) {
      SDL_HapticClose(_motor);
      _motor = nullptr;
    }
  }
  return _motor;
}

void Vibration::Vibrate(int milliseconds, VibrationStyle style) {
  Start(FindMotor() ? Play(RhythmOf(style, milliseconds)) : AskSystem(RhythmOf(style, milliseconds)));
}

void Vibration::Pulse(VibrationStyle style) {
  constexpr int Milliseconds = 20;
  if (!FindMotor()) {  // those that a program may use itself take longer to get going
    Start(AskSystem(RhythmOf(style, Milliseconds)));
  }
}

core::Task<> Vibration::Play(std::vector<Beat> rhythm) {
  std::exchange(_playing, {}).Cancel();
  core::CancellationToken replaced = _playing;
  for (const Beat& beat : rhythm) {
    if (beat.strength > 0 && SDL_HapticRumblePlay(_motor, static_cast<float>(beat.strength), beat.milliseconds) != 0) {
      SDL_HapticClose(std::exchange(_motor, nullptr));  // it has been pulled out
      co_return;
    }
    co_await core::Delay(beat.milliseconds / 1000.0, replaced);
  }
}

core::Task<> Vibration::AskSystem(std::vector<Beat> rhythm) {
  if (_hasSystem) {
    _hasSystem = co_await core::OnWorker([rhythm] {
      return CallSession(Motor, "Vibrate", ToVariant(rhythm)) ||
             CallSession(Events, "TriggerFeedback", ButtonPressed());
    });
  }
}

}  // namespace device
