#pragma once

#include <semaphore.h>

#include <atomic>
#include <cstdint>
#include <string_view>

namespace draw {

/// The memory shared by the client and the process that draws Lottie animations. The client posts
/// `requestSemaphore` to request a frame, and takes the result before it requests the next one.
struct LottieSharedState {
  enum State { NoResult, Drawn, Failed };

  std::atomic<State> state = NoResult;
  sem_t requestSemaphore{};
  int width = 0;
  int height = 0;
  int frameNumber = 0;  // of the requested frame
  int frameCount = 0;
  double frameRate = 0;
  char error[256] = {};
  std::size_t documentSize = 0;

  std::size_t PixelsSize() const { return 4 * static_cast<std::size_t>(width) * static_cast<std::size_t>(height); }

  // The pixels and the document directly follow the struct in memory.
  std::uint8_t* Pixels() { return reinterpret_cast<std::uint8_t*>(this + 1); }
  char* Document() { return reinterpret_cast<char*>(Pixels() + PixelsSize()); }
};

}  // namespace draw
