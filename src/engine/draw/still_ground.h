#pragma once

#include <cstddef>
#include <memory>

#include "texture.h"

namespace draw {

/// What lies below all that moves, once it has cost much for a while: one picture of the size of the ground, as under a
/// light that turns behind a dialog. It goes as soon as something in it changes.
class StillGround {
 public:
  /// So many quads at the beginning of a frame look as in the last one.
  void SetQuads(std::size_t quads) {
    bool isSame = quads == _quads;
    _frames = isSame ? _frames + 1 : 0;
    _quads = quads;
    if (!isSame) {
      _texture.reset();
    }
  }

  std::size_t Quads() const { return _quads; }
  bool HasRested() const { return _frames >= Patience; }
  Texture* Picture() const { return _texture.get(); }
  Texture& MakePicture(int width, int height) { return *(_texture = std::make_unique<Texture>(width, height, false)); }

 private:
  static constexpr int Patience = 10;

  std::size_t _quads = 0;
  int _frames = 0;
  std::unique_ptr<Texture> _texture;
};

}  // namespace draw
