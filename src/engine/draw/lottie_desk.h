#pragma once

#include <semaphore.h>

#include <atomic>
#include <cstdint>
#include <string_view>

namespace draw {

/// What the client and the program that draws Lottie animations share. The client places an order, and takes what has
/// been drawn before it places the next one.
struct LottieDesk {
  enum State { Waiting, Drawn, Broken };

  std::atomic<State> state = Waiting;
  sem_t order{};
  int width = 0;
  int height = 0;
  int number = 0;  // of the frame
  int count = 0;
  double rate = 0;
  char fault[256] = {};
  std::size_t documentSize = 0;

  std::size_t PixelsSize() const { return 4 * static_cast<std::size_t>(width) * static_cast<std::size_t>(height); }

  // These come right behind it.
  std::uint8_t* Pixels() { return reinterpret_cast<std::uint8_t*>(this + 1); }
  char* Document() { return reinterpret_cast<char*>(Pixels() + PixelsSize()); }
};

}  // namespace draw
