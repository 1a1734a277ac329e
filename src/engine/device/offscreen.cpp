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

class Memory final : public Screen {
 public:
  Memory(int width, int height) : _width(width), _height(height) {
    _display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, nullptr, nullptr);
    if (!eglInitialize(_display, nullptr, nullptr)) {
      throw std::runtime_error("There is no graphics driver. Install one, for one libgl1-mesa-dri.");
    }
    eglBindAPI(EGL_OPENGL_ES_API);
    const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    eglChooseConfig(_display, wanted, &config, 1, &count);
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    _context = eglCreateContext(_display, config, EGL_NO_CONTEXT, version);
    if (!_context || !eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, _context)) {
      throw std::runtime_error(
          "There is no OpenGL ES 3.0. Start with LIBGL_ALWAYS_SOFTWARE=1: that needs no graphics card.");
    }
    glGenTextures(1, &_pixels);
    glBindTexture(GL_TEXTURE_2D, _pixels);
    constexpr GLenum Bgra = 0x80E1;  // as in windows, for which the software driver is faster
    glTexImage2D(GL_TEXTURE_2D, 0, Bgra, width, height, 0, Bgra, GL_UNSIGNED_BYTE, nullptr);
    glGenFramebuffers(1, &_target);
    glBindFramebuffer(GL_FRAMEBUFFER, _target);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _pixels, 0);
  }

  ~Memory() override {
    glDeleteFramebuffers(1, &_target);
    glDeleteTextures(1, &_pixels);
    eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(_display, _context);
  }

  void Show() override { glFinish(); }
  int Age() const override { return 1; }
  int Width() const override { return _width; }
  int Height() const override { return _height; }

 private:
  int _width;
  int _height;
  EGLDisplay _display = nullptr;
  EGLContext _context = nullptr;
  GLuint _target = 0;
  GLuint _pixels = 0;
};

}  // namespace

void KeepFreedMemory() {
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 128 << 20);
}

std::unique_ptr<Screen> Screen::Offscreen(int width, int height) {
  KeepFreedMemory();
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // or Ctrl+C would be an event, of which nobody takes any here
  return std::make_unique<Memory>(width, height);
}

}  // namespace device
