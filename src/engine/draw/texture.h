#pragma once

#include <GLES3/gl3.h>

namespace draw {

/// A picture on the graphics card. It can be painted on.
class Texture {
 public:
  Texture(int width, int height, bool hasSmallerCopies);
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;
  ~Texture();

  int Width() const { return _width; }
  int Height() const { return _height; }
  GLuint Id() const { return _id; }  // of an array with one page, so that the painter needs no other shader

  /// To paint on it. It is made when somebody first asks for it.
  GLuint Framebuffer();

 private:
  int _width;
  int _height;
  GLuint _id = 0;
  GLuint _framebuffer = 0;
};

}  // namespace draw
