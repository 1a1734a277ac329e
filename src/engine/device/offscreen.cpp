#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>
#include <SDL.h>
#include <malloc.h>

#include <stdexcept>

#include "memory.h"
#include "screen.h"

namespace device {

namespace {

class OffscreenScreen final : public Screen {
 public:
  OffscreenScreen(int width, int height) : _width(width), _height(height) {
    CreateContext();
    CreateFramebuffer();
  }

  ~OffscreenScreen() override {
    glDeleteFramebuffers(1, &_framebuffer);
    glDeleteTextures(1, &_texture);
    eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(_display, _context);
  }

  void Present() override { glFinish(); }
  int BufferAge() const override { return 1; }
  int Width() const override { return _width; }
  int Height() const override { return _height; }

 private:
  void CreateContext() {
    _display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, nullptr, nullptr);
    if (!eglInitialize(_display, nullptr, nullptr)) {
      throw std::runtime_error("No graphics driver found. Install one, for example libgl1-mesa-dri.");
    }
    eglBindAPI(EGL_OPENGL_ES_API);
    const EGLint configAttributes[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, EGL_PBUFFER_BIT,
                                       EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    eglChooseConfig(_display, configAttributes, &config, 1, &count);
    const EGLint contextAttributes[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    _context = eglCreateContext(_display, config, EGL_NO_CONTEXT, contextAttributes);
    if (!_context || !eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, _context)) {
      throw std::runtime_error(
          "OpenGL ES 3.0 is not available. Set LIBGL_ALWAYS_SOFTWARE=1 to render without a graphics card.");
    }
  }

  void CreateFramebuffer() {
    glGenTextures(1, &_texture);
    glBindTexture(GL_TEXTURE_2D, _texture);
    constexpr GLenum Bgra = 0x80E1;  // the pixel format of windows; the software renderer is faster with it
    glTexImage2D(GL_TEXTURE_2D, 0, Bgra, _width, _height, 0, Bgra, GL_UNSIGNED_BYTE, nullptr);
    glGenFramebuffers(1, &_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture, 0);
  }

  int _width;
  int _height;
  EGLDisplay _display = nullptr;
  EGLContext _context = nullptr;
  GLuint _framebuffer = 0;
  GLuint _texture = 0;
};

}  // namespace

void KeepFreedMemory() {
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 128 << 20);
}

std::unique_ptr<Screen> Screen::CreateOffscreen(int width, int height) {
  KeepFreedMemory();
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // or Ctrl+C would only cause an SDL event, which nobody handles here
  return std::make_unique<OffscreenScreen>(width, height);
}

}  // namespace device
