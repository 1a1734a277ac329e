#pragma once

#include "engine/draw/lottie_process.h"
#include "graphics.h"

namespace scene {

/// Shows a frame of a Lottie animation. Motions play it, or a part of it, as fast as they like:
///
///   co_await _film->Load(document);
///   Play(Count(0, _film->FrameCount(), _film->Seconds(), [this](float frame) { _film->Show(frame); }, Ease::Linear));
///
/// Frames are drawn in another process. So one sees them a little later, and no document can hold up the client.
class Film : public Picture {
 public:
  /// Ends when its first frame, or the one that is asked for, is there to be seen. Gives false if Clear or another
  /// document has come in between. Throws std::invalid_argument if the document is broken.
  core::Task<bool> Load(std::string document, float frame = 0);
  void Clear();

  void Show(float frame);

  bool IsLoading() const { return _process && !_isLoaded; }

  // All are 0 until it is loaded.
  float FrameCount() const { return _frameCount; }
  float FrameRate() const { return _frameRate; }
  float Seconds() const { return _isLoaded ? _frameCount / _frameRate : 0; }

 private:
  core::Task<> Follow();
  bool TakeFrame();

  Setting<Point> _resolution{"resolution", {250, 250}};  // in pixels
  std::shared_ptr<draw::LottieProcess> _process;
  bool _isLoaded = false;
  bool _isFollowing = false;
  float _frameCount = 0;
  float _frameRate = 0;
  int _wanted = 0;
  int _shown = -1;
};

}  // namespace scene
