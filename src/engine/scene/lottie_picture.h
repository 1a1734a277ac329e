#pragma once

#include "engine/draw/lottie_process.h"
#include "graphics.h"

namespace scene {

/// Shows a frame of a Lottie animation. Use a motion to play all or part of the animation at any speed:
///
///   co_await _picture->Load(document);
///   auto show = [this](float frame) { _picture->RequestFrame(frame); };
///   Play(AnimateValue(0, _picture->FrameCount(), _picture->DurationSeconds(), show, Ease::Linear));
///
/// Frames are drawn in another process, so that a malformed or slow document, such as a downloaded one, can neither
/// crash nor block the client. They therefore appear with a short delay.
class LottiePicture : public Picture {
 public:
  /// Loads a document, and completes when the requested frame is visible. Returns false if Clear or another Load is
  /// called in the meantime. Throws std::invalid_argument if the document is invalid.
  core::Task<bool> Load(std::string document, float frame = 0);
  void Clear();

  void RequestFrame(float frame);

  bool IsLoading() const { return _process && !_isLoaded; }

  /// True while the other process draws what has been requested.
  bool IsBusy() const { return _process && _process->IsBusy(); }

  // These are 0 until the document is loaded.
  float FrameCount() const { return _frameCount; }
  float FrameRate() const { return _frameRate; }
  float DurationSeconds() const { return _isLoaded ? _frameCount / _frameRate : 0; }

 private:
  core::Task<> UpdateFrames();
  bool TryShowNewFrame();

  Setting<Point> _resolution{"resolution", {250, 250}};  // in pixels
  std::shared_ptr<draw::LottieProcess> _process;
  bool _isLoaded = false;
  bool _isUpdatingFrames = false;
  float _frameCount = 0;
  float _frameRate = 0;
  int _targetFrame = 0;
  int _shownFrame = -1;
};

}  // namespace scene
