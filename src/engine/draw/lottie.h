#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace rlottie {
class Animation;
}

namespace draw {

/// An animation from a Lottie document. Can be used on any thread, but only on one at a time.
class Lottie {
 public:
  /// Throws std::invalid_argument if the document is invalid or would take too long to draw.
  explicit Lottie(std::string_view document);
  Lottie(const Lottie&) = delete;
  Lottie& operator=(const Lottie&) = delete;
  ~Lottie();

  int FrameCount() const;
  double FrameRate() const;  // at least 1

  /// Returns the pixels of a frame, in the format of Picture. Keeps the aspect ratio.
  std::vector<std::uint8_t> Draw(int frame, int width, int height);

 private:
  std::unique_ptr<rlottie::Animation> _animation;
};

}  // namespace draw
