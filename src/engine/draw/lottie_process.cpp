#include "lottie_process.h"

#include <algorithm>
#include <new>
#include <stdexcept>
#include <utility>

#include "lottie_desk.h"

namespace draw {
namespace {

LottieDesk& SetUp(void* memory, std::string_view document, int width, int height) {
  LottieDesk& desk = *new (memory) LottieDesk{.width = width, .height = height, .documentSize = document.size()};
  sem_init(&desk.order, 1, 0);
  std::ranges::copy(document, desk.Document());
  return desk;
}

}  // namespace

LottieProcess::LottieProcess(std::string_view document, int width, int height)
    : _memory(sizeof(LottieDesk) + LottieDesk{.width = width, .height = height}.PixelsSize() + document.size()),
      _desk(SetUp(_memory.Get(), document, width, height)),
      _painter("lottie_painter", _memory) {}

void LottieProcess::Order(int frame) {
  _next = frame;
  Begin();
}

void LottieProcess::Begin() {
  if (_next && !_isBusy) {
    _isBusy = true;
    _begin = std::chrono::steady_clock::now();
    _desk.number = *std::exchange(_next, {});
    sem_post(&_desk.order);
  }
}

std::optional<LottieProcess::Frame> LottieProcess::Take() {
  constexpr std::chrono::seconds Patience{10};
  if (!_isBusy) {
    return {};
  }
  if (_desk.state == LottieDesk::Waiting) {
    if (_painter.IsOver() && _desk.state == LottieDesk::Waiting) {
      throw std::invalid_argument("the Lottie document breaks its reader");
    }
    if (std::chrono::steady_clock::now() - _begin > Patience) {
      throw std::invalid_argument("the Lottie document takes too long to draw");
    }
    return {};
  }
  if (_desk.state == LottieDesk::Broken) {
    throw std::invalid_argument(_desk.fault);
  }
  const std::uint8_t* pixels = _desk.Pixels();
  Frame frame{_desk.number, _desk.width, _desk.height, {pixels, pixels + _desk.PixelsSize()}, _desk.count, _desk.rate};
  _desk.state = LottieDesk::Waiting;
  _isBusy = false;
  Begin();
  return frame;
}

}  // namespace draw
