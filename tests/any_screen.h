#pragma once

#include <GLES3/gl3.h>

#include <memory>
#include <vector>

#include "engine/core/random.h"
#include "engine/device/screen.h"
#include "engine/draw/texture.h"

/// Behaves as no driver has to, but each may: the buffer in which the next frame is drawn is now the one that was shown
/// last, now an older one, now a new one full of rubbish. What is read from it is what it shows.
class AnyScreen final : public device::Screen {
 public:
  AnyScreen(int width, int height) : _memory(Offscreen(width, height)) {
    for (int i = 0; i < Most; ++i) {
      _buffers.push_back({std::make_unique<draw::Texture>(width, height, false)});
    }
    Turn();
  }

  ~AnyScreen() override { _buffers.clear(); }

  void Show() override {
    _buffers[_next].shown = ++_count;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _buffers[_next].texture->Framebuffer());
    Turn();
  }

  int Age() const override {
    int shown = _buffers[_next].shown;
    return shown == 0 ? 0 : _count + 1 - shown;
  }

  int Width() const override { return _memory->Width(); }
  int Height() const override { return _memory->Height(); }

 private:
  static constexpr int Most = 5;

  struct Buffer {
    std::unique_ptr<draw::Texture> texture;
    int shown = 0;  // when that was, counted from 1; 0 if it is rubbish
  };

  void Turn() {
    _next = static_cast<std::size_t>(_random.Integer(0, Most));
    Buffer& next = _buffers[_next];
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, next.texture->Framebuffer());
    if (next.shown == 0 || (next.shown < _count && _random.Integer(0, 10) == 0)) {
      next.shown = 0;
      glClearColor(1, 0, 1, 1);
      glClear(GL_COLOR_BUFFER_BIT);
    }
  }

  std::unique_ptr<Screen> _memory;  // with its context
  std::vector<Buffer> _buffers;
  std::size_t _next = 0;
  int _count = 0;
  core::Random _random{1};
};
