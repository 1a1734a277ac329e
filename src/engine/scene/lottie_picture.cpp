#include "lottie_picture.h"

#include "engine/core/loop.h"

namespace scene {

core::Task<bool> LottiePicture::Load(std::string document, float frame) {
  Clear();
  constexpr int MinSize = 2;
  int width = std::max(MinSize, static_cast<int>(_resolution->x));
  int height = std::max(MinSize, static_cast<int>(_resolution->y));
  auto process = std::make_shared<draw::LottieProcess>(document, width, height);
  _process = process;
  RequestFrame(frame);
  try {
    while (!TryShowNewFrame()) {
      co_await core::NextFrame();
      if (process != _process) {
        co_return false;
      }
    }
  } catch (const std::invalid_argument&) {
    Clear();
    throw;
  }
  // If another frame was requested while loading, request it again, because only now does this start UpdateFrames.
  RequestFrame(static_cast<float>(_targetFrame));
  co_return true;
}

void LottiePicture::Clear() {
  _process = nullptr;
  _isLoaded = false;
  _frameCount = _frameRate = 0;
  _shownFrame = -1;
  SetPicture(nullptr);
}

void LottiePicture::RequestFrame(float frame) {
  _targetFrame = static_cast<int>(frame);
  if (_process && _targetFrame != _shownFrame) {
    _process->RequestFrame(_targetFrame);
    if (_isLoaded && !_isUpdatingFrames) {
      Start(UpdateFrames());
    }
  }
}

/// Shows the frames that the other process has drawn, until the requested one is shown.
core::Task<> LottiePicture::UpdateFrames() {
  _isUpdatingFrames = true;
  try {
    while (_isLoaded && _shownFrame != _targetFrame) {
      TryShowNewFrame();
      co_await core::NextFrame();
    }
  } catch (const std::invalid_argument& exception) {
    core::LogError("{0}", exception.what());
    Clear();
  }
  _isUpdatingFrames = false;
}

/// Returns false if no new frame has been drawn.
bool LottiePicture::TryShowNewFrame() {
  std::optional<draw::LottieProcess::Frame> frame = _process ? _process->TakeFrame() : std::nullopt;
  if (!frame) {
    return false;
  }
  _isLoaded = true;
  _frameCount = static_cast<float>(frame->frameCount);
  _frameRate = static_cast<float>(frame->frameRate);
  _shownFrame = frame->number;
  SetPixels(frame->width, frame->height, frame->pixels);
  return true;
}

}  // namespace scene
