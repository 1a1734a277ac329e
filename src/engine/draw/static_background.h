#pragma once

#include <cstddef>
#include <memory>

#include "texture.h"

namespace draw {

/// Caches everything behind the first moving shape as one picture, if it is expensive to paint. This helps, for
/// example, while a light rotates behind a dialog. The picture is dropped as soon as anything in it changes.
class StaticBackground {
 public:
  /// Sets how many quads at the start of this frame are the same as in the last frame.
  void SetUnchangedQuadCount(std::size_t quadCount) {
    bool isSame = quadCount == _quadCount;
    _unchangedFrames = isSame ? _unchangedFrames + 1 : 0;
    _quadCount = quadCount;
    if (!isSame) {
      _texture.reset();  // it shows the previous number of quads
    }
  }

  std::size_t QuadCount() const { return _quadCount; }
  bool IsStable() const { return _unchangedFrames >= MinUnchangedFrames; }
  Texture* CachedTexture() const { return _texture.get(); }
  Texture& CreateTexture(int width, int height) {
    _texture = std::make_unique<Texture>(width, height);
    return *_texture;
  }

 private:
  static constexpr int MinUnchangedFrames = 10;

  std::size_t _quadCount = 0;
  int _unchangedFrames = 0;
  std::unique_ptr<Texture> _texture;
};

}  // namespace draw
