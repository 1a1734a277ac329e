#pragma once

#include <GLES3/gl3.h>

#include <memory>
#include <vector>

#include "engine/core/random.h"
#include "engine/device/screen.h"
#include "engine/draw/texture.h"

/// A screen that draws each frame into a random buffer: the last one shown, an older one, or one with undefined
/// content. Real graphics drivers can do the same. Pixels are read from the buffer that is shown.
class RandomBufferScreen final : public device::Screen {
 public:
  RandomBufferScreen(int width, int height) : _offscreen(CreateOffscreen(width, height)) {
    for (int i = 0; i < BufferCount; ++i) {
      _buffers.push_back({std::make_unique<draw::Texture>(width, height, false)});
    }
    SwitchToRandomBuffer();
  }

  ~RandomBufferScreen() override { _buffers.clear(); }

  void Present() override {
    _buffers[_next].lastFrame = ++_frameCount;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _buffers[_next].texture->Framebuffer());
    SwitchToRandomBuffer();
  }

  int BufferAge() const override {
    int lastFrame = _buffers[_next].lastFrame;
    return lastFrame == 0 ? 0 : _frameCount + 1 - lastFrame;
  }

  int Width() const override { return _offscreen->Width(); }
  int Height() const override { return _offscreen->Height(); }

 private:
  static constexpr int BufferCount = 5;

  struct Buffer {
    std::unique_ptr<draw::Texture> texture;
    int lastFrame = 0;  // number of the last frame shown from here, starting at 1; 0 if the content is undefined
  };

  void SwitchToRandomBuffer() {
    _next = static_cast<std::size_t>(_random.Integer(0, BufferCount));
    Buffer& next = _buffers[_next];
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, next.texture->Framebuffer());
    if (next.lastFrame == 0 || (next.lastFrame < _frameCount && _random.Integer(0, 10) == 0)) {
      next.lastFrame = 0;
      glClearColor(1, 0, 1, 1);
      glClear(GL_COLOR_BUFFER_BIT);
    }
  }

  std::unique_ptr<Screen> _offscreen;  // owns the OpenGL context
  std::vector<Buffer> _buffers;
  std::size_t _next = 0;
  int _frameCount = 0;
  core::Random _random{1};
};
