#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/device/helper_process.h"

namespace draw {

struct LottieSharedState;

/// Draws the frames of a Lottie document in a separate process, so that a malformed document cannot crash the client.
class LottieProcess {
 public:
  struct Frame {
    int number = 0;
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> pixels = {};  // in the format of Picture
    int frameCount = 0;                     // total number of frames
    double frameRate = 0;
  };

  LottieProcess(std::string_view document, int width, int height);

  /// Requests a frame. If the previous request has not been started yet, the new one replaces it.
  void RequestFrame(int frame);

  /// Returns a frame if one is ready. Throws std::invalid_argument if the document is invalid or takes too long to
  /// draw.
  std::optional<Frame> TakeFrame();

  /// True from the request of a frame until TakeFrame has a result.
  bool IsBusy();

 private:
  void StartRequestedFrame();

  /// Throws std::invalid_argument if the process has crashed or takes too long.
  void CheckProgress();

  device::SharedMemory _memory;
  LottieSharedState& _sharedState;
  device::HelperProcess _process;
  std::optional<int> _requestedFrame;
  bool _isDrawing = false;  // from the start of a frame until TakeFrame returns it
  std::chrono::steady_clock::time_point _startTime;
};

}  // namespace draw
