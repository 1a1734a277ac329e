/*
 * Shows frames that a LottieProcess draws, ordering one and collecting it when it is ready. Load
 * polls for the first frame; later, Show starts Follow, which polls until `_shown` catches up with
 * `_wanted`.
 */
#include "film.h"

#include "engine/core/loop.h"

namespace scene {

core::Task<bool> Film::Load(std::string document, float frame) {
  Clear();
  int width = std::max(2, static_cast<int>(_resolution->x));
  int height = std::max(2, static_cast<int>(_resolution->y));
  auto process = std::make_shared<draw::LottieProcess>(document, width, height);
  _process = process;
  Show(frame);
  try {
    while (!TakeFrame()) {
      co_await core::NextFrame();
      // Clear or another Load has run during the wait, so the state is no longer this call's to
      // change.
      if (process != _process) {
        co_return false;
      }
    }
  } catch (const std::invalid_argument&) {
    Clear();
    throw;
  }
  // While loading, Show only places orders, so a frame wanted since then still needs Follow.
  Show(static_cast<float>(_wanted));
  co_return true;
}

void Film::Clear() {
  _process = nullptr;
  _isLoaded = false;
  _frameCount = _frameRate = 0;
  // Differs from frame 0, so that Show orders it.
  _shown = -1;
  SetPicture(nullptr);
}

void Film::Show(float frame) {
  _wanted = static_cast<int>(frame);
  if (_process && _wanted != _shown) {
    _process->Order(_wanted);
    // A running Follow reads `_wanted` on each pass, so a second one is not needed.
    if (_isLoaded && !_isFollowing) {
      Start(Follow());
    }
  }
}

/// If drawing is slow, some frames are left out.
core::Task<> Film::Follow() {
  _isFollowing = true;
  try {
    while (_isLoaded && _shown != _wanted) {
      co_await core::NextFrame();
      TakeFrame();
    }
  } catch (const std::invalid_argument& problem) {
    core::LogError("{0}", problem.what());
    Clear();
  }
  _isFollowing = false;
}

/// Whether there is a new one.
bool Film::TakeFrame() {
  std::optional<draw::LottieProcess::Frame> frame = _process ? _process->Take() : std::nullopt;
  if (frame) {
    _isLoaded = true;
    _frameCount = static_cast<float>(frame->count);
    _frameRate = static_cast<float>(frame->rate);
    _shown = frame->number;
    SetPixels(frame->width, frame->height, frame->pixels);
  }
  return frame.has_value();
}

}  // namespace scene
