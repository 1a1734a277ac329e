#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace rlottie {
class Animation;
}

namespace draw {

/// A moving picture that a Lottie document describes. It may be made and drawn on any thread, but not on two at once.
class Lottie {
 public:
  /// Throws std::invalid_argument if this is no such document, or one that would take too long to draw.
  explicit Lottie(std::string_view document);
  Lottie(const Lottie&) = delete;
  Lottie& operator=(const Lottie&) = delete;
  ~Lottie();

  int FrameCount() const;
  double FrameRate() const;  // at least 1

  /// The pixels of a frame, as in a Picture. What it shows keeps its shape.
  std::vector<std::uint8_t> Draw(int frame, int width, int height);

 private:
  std::unique_ptr<rlottie::Animation> _animation;
};

}  // namespace draw
