/*
 * Has a helper process draw Lottie frames into shared memory and hands them to the client one at a
 * time. RequestFrame notes a number, StartRequestedFrame passes it on if no frame is being drawn,
 * and TakeFrame polls `state`, copies the finished pixels and starts the request that waited
 * meanwhile. Callers must keep polling TakeFrame, since nothing else lets a waiting request go
 * ahead.
 */
#include "lottie_process.h"

#include <algorithm>
#include <new>
#include <stdexcept>

#include "lottie_shared_state.h"

namespace draw {
namespace {

// For 100 by 50 pixels and a document of 3,000 bytes, this is the struct plus 20,000 + 3,000
// bytes.
std::size_t MemorySize(std::string_view document, int width, int height) {
  return sizeof(LottieSharedState) + LottieSharedState{.width = width, .height = height}.PixelsSize() + document.size();
}

LottieSharedState& MakeSharedState(void* memory, std::string_view document, int width, int height) {
  LottieSharedState& shared =
      *new (memory) LottieSharedState{.width = width, .height = height, .documentSize = document.size()};
  sem_init(&shared.requestSemaphore, /*pshared=*/1, /*value=*/0);
  // Document() computes its position from `width` and `height`, so both must be set by now.
  std::ranges::copy(document, shared.Document());
  return shared;
}

}  // namespace

// The helper starts last, because it reads the document from the memory at once.
LottieProcess::LottieProcess(std::string_view document, int width, int height)
    : _memory(MemorySize(document, width, height)),
      _sharedState(MakeSharedState(_memory.Get(), document, width, height)),
      _process("lottie_painter", _memory) {}

void LottieProcess::RequestFrame(int frame) {
  _requestedFrame = frame;
  StartRequestedFrame();
}

void LottieProcess::StartRequestedFrame() {
  if (!_requestedFrame || _isDrawing) {
    return;
  }
  _sharedState.frameNumber = *_requestedFrame;
  _requestedFrame.reset();
  _isDrawing = true;
  _startTime = std::chrono::steady_clock::now();
  sem_post(&_sharedState.requestSemaphore);
}

std::optional<LottieProcess::Frame> LottieProcess::TakeFrame() {
  if (!_isDrawing) {
    return {};
  }
  if (_sharedState.state == LottieSharedState::NoResult) {
    CheckProgress();
    return {};
  }
  // Nothing is reset here, so each later call throws again.
  if (_sharedState.state == LottieSharedState::Failed) {
    throw std::invalid_argument(_sharedState.error);
  }
  const std::uint8_t* pixels = _sharedState.Pixels();
  Frame frame{.number = _sharedState.frameNumber,
              .width = _sharedState.width,
              .height = _sharedState.height,
              .pixels = {pixels, pixels + _sharedState.PixelsSize()},
              .frameCount = _sharedState.frameCount,
              .frameRate = _sharedState.frameRate};
  // Must follow the copy and precede the next request, or the old result would pass for the new
  // frame.
  _sharedState.state = LottieSharedState::NoResult;
  _isDrawing = false;
  StartRequestedFrame();
  return frame;
}

bool LottieProcess::IsBusy() {
  return _isDrawing && _sharedState.state == LottieSharedState::NoResult && !_process.HasExited();
}

void LottieProcess::CheckProgress() {
  constexpr std::chrono::seconds Timeout{10};
  // The process also exits after an error, which it may have reported since TakeFrame looked.
  bool hasCrashed = _process.HasExited() && _sharedState.state == LottieSharedState::NoResult;
  if (hasCrashed) {
    throw std::invalid_argument("the Lottie document crashed the helper process");
  }
  if (std::chrono::steady_clock::now() - _startTime > Timeout) {
    throw std::invalid_argument("the Lottie document takes too long to draw");
  }
}

}  // namespace draw
