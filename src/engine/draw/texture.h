#pragma once

#include <GLES3/gl3.h>

namespace draw {

/// A texture on the graphics card, which can also be used as a render target.
class Texture {
 public:
  Texture(int width, int height, bool hasMipmaps = false);
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;
  ~Texture();

  int Width() const { return _width; }
  int Height() const { return _height; }
  GLuint Id() const { return _id; }  // a GL_TEXTURE_2D_ARRAY with one layer

  /// Returns the framebuffer for painting on the texture. It is created on the first call.
  GLuint Framebuffer();

 private:
  int _width;
  int _height;
  GLuint _id = 0;
  GLuint _framebuffer = 0;
};

}  // namespace draw
