/*
 * Draws Lottie frames in Desk::Work, which `_painter` runs, and passes them back through a shared
 * mapping. Order stores a frame number, Begin puts it on the desk and posts the semaphore, and
 * Take polls the state, copies the pixels and begins the next order. While a frame is being drawn,
 * `_next` holds a single number, so a later order replaces an earlier one.
 */
#include "studio.h"

#include <semaphore.h>
#include <sys/mman.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <stdexcept>
#include <utility>

#include "lottie.h"

namespace draw {

/// The client places an order, and takes what has been drawn before it places the next one.
struct Studio::Desk {
  enum State { Waiting, Drawn, Broken };

  std::atomic<State> state;
  sem_t order;
  int number;
  int count;
  double rate;
  char fault[256];
  std::uint8_t pixels[];  // four bytes each

  // The flexible array adds nothing to sizeof, so its bytes are added here: 20,000 for 100 by 50
  // pixels.
  static std::size_t Size(int width, int height) {
    return sizeof(Desk) + 4 * static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
  }

  // Loads the document once, then draws one frame per post. The loop ends only by an exception,
  // whose text is stored before the state turns Broken.
  void Work(const std::string& document, int width, int height) {
    try {
      Lottie lottie(document);
      count = lottie.FrameCount();
      rate = lottie.FrameRate();
      for (;;) {
        // A signal can interrupt the wait, which must not count as an order.
        while (sem_wait(&order) != 0) {
        }
        std::ranges::copy(lottie.Draw(number, width, height), pixels);
        state = Drawn;
      }
    } catch (const std::exception& problem) {
      std::strncpy(fault, problem.what(), sizeof fault - 1);
      state = Broken;
    }
  }
};

Studio::Studio(const std::string& document, int width, int height) : _width(width), _height(height) {
  void* memory = mmap(nullptr, Desk::Size(width, height), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (memory == MAP_FAILED) {
    throw std::runtime_error("there is no memory for an animation");
  }
  _desk = new (memory) Desk();
  sem_init(&_desk->order, 1, 0);
  _painter.emplace([&] { _desk->Work(document, width, height); });
}

Studio::~Studio() {
  // The painter goes first, as its work uses the memory unmapped next.
  _painter.reset();
  munmap(_desk, Desk::Size(_width, _height));
}

void Studio::Order(int frame) {
  _next = frame;
  Begin();
}

void Studio::Begin() {
  if (_next && !_isBusy) {
    _isBusy = true;
    _begin = std::chrono::steady_clock::now();
    _desk->number = *std::exchange(_next, {});
    sem_post(&_desk->order);
  }
}

std::optional<Studio::Frame> Studio::Take() {
  constexpr std::chrono::seconds patience{10};
  if (!_isBusy) {
    return {};
  }
  if (_desk->state == Desk::Waiting) {
    // The state is read again because the painter may have reported a fault and ended since the
    // first look; a later call then throws that fault.
    if (_painter->IsOver() && _desk->state == Desk::Waiting) {
      throw std::invalid_argument("the Lottie document crashes its reader");
    }
    if (std::chrono::steady_clock::now() - _begin > patience) {
      throw std::invalid_argument("the Lottie document takes too long to draw");
    }
    return {};
  }
  if (_desk->state == Desk::Broken) {
    throw std::invalid_argument(_desk->fault);
  }
  std::size_t size = Desk::Size(_width, _height) - sizeof(Desk);
  Frame frame{_desk->number, _width, _height, {_desk->pixels, _desk->pixels + size}, _desk->count, _desk->rate};
  _desk->state = Desk::Waiting;
  _isBusy = false;
  Begin();
  return frame;
}

}  // namespace draw
