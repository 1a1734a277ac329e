#include "lottie_process.h"

#include <algorithm>
#include <new>
#include <stdexcept>
#include <utility>

#include "lottie_shared_state.h"

namespace draw {
namespace {

LottieSharedState& MakeSharedState(void* memory, std::string_view document, int width, int height) {
  LottieSharedState& shared =
      *new (memory) LottieSharedState{.width = width, .height = height, .documentSize = document.size()};
  sem_init(&shared.requestSemaphore, 1, 0);
  std::ranges::copy(document, shared.Document());
  return shared;
}

}  // namespace

LottieProcess::LottieProcess(std::string_view document, int width, int height)
    : _memory(sizeof(LottieSharedState) + LottieSharedState{.width = width, .height = height}.PixelsSize() +
              document.size()),
      _sharedState(MakeSharedState(_memory.Get(), document, width, height)),
      _process("lottie_painter", _memory) {}

void LottieProcess::RequestFrame(int frame) {
  _requestedFrame = frame;
  StartRequestedFrame();
}

void LottieProcess::StartRequestedFrame() {
  if (_requestedFrame && !_isBusy) {
    _isBusy = true;
    _startTime = std::chrono::steady_clock::now();
    _sharedState.frameNumber = *std::exchange(_requestedFrame, {});
    sem_post(&_sharedState.requestSemaphore);
  }
}

std::optional<LottieProcess::Frame> LottieProcess::TakeFrame() {
  constexpr std::chrono::seconds Timeout{10};
  if (!_isBusy) {
    return {};
  }
  if (_sharedState.state == LottieSharedState::Waiting) {
    if (_process.HasExited() && _sharedState.state == LottieSharedState::Waiting) {
      throw std::invalid_argument("the Lottie document crashed the helper process");
    }
    if (std::chrono::steady_clock::now() - _startTime > Timeout) {
      throw std::invalid_argument("the Lottie document takes too long to draw");
    }
    return {};
  }
  if (_sharedState.state == LottieSharedState::Failed) {
    throw std::invalid_argument(_sharedState.error);
  }
  const std::uint8_t* pixels = _sharedState.Pixels();
  Frame frame{_sharedState.frameNumber, _sharedState.width,
              _sharedState.height,      {pixels, pixels + _sharedState.PixelsSize()},
              _sharedState.frameCount,  _sharedState.frameRate};
  _sharedState.state = LottieSharedState::Waiting;
  _isBusy = false;
  StartRequestedFrame();
  return frame;
}

}  // namespace draw
