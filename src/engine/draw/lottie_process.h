#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/device/helper_process.h"

namespace draw {

struct LottieDesk;

/// Has a program of its own read a Lottie document and draw its frames: whatever a broken document does to its reader,
/// the client goes on.
class LottieProcess {
 public:
  struct Frame {
    int number = 0;
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> pixels = {};  // as in a Picture
    int count = 0;                          // these two are those of the whole document
    double rate = 0;
  };

  LottieProcess(std::string_view document, int width, int height);

  /// Asks for a frame, in place of those that have not been begun.
  void Order(int frame);

  /// A frame that is ready. Throws std::invalid_argument if the document is broken or takes too long.
  std::optional<Frame> Take();

 private:
  void Begin();

  device::SharedMemory _memory;
  LottieDesk& _desk;
  device::HelperProcess _painter;
  std::optional<int> _next;
  bool _isBusy = false;
  std::chrono::steady_clock::time_point _begin;
};

}  // namespace draw
