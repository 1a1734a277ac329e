/*
 * Allocates single-layer RGBA storage on construction, creates a framebuffer once one is
 * requested, and deletes both with the object.
 */
#include "texture.h"

#include <algorithm>
#include <bit>

namespace draw {

Texture::Texture(int width, int height, bool hasMipmaps) : _width(width), _height(height) {
  glGenTextures(1, &_id);
  glBindTexture(GL_TEXTURE_2D_ARRAY, _id);
  // A full chain halves the longer side down to 1: for 1024 × 512, bit_width(1024) gives 11
  // levels.
  int levels = hasMipmaps ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1;
  constexpr GLsizei LayerCount = 1;  // but an array, to work with the same shader as the atlas
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, width, height, LayerCount);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

Texture::~Texture() {
  glDeleteTextures(1, &_id);
  // If Framebuffer was never called, the name is 0, which OpenGL ignores.
  glDeleteFramebuffers(1, &_framebuffer);
}

GLuint Texture::Framebuffer() {
  if (_framebuffer == 0) {
    GLint previousFramebuffer = 0;
    // Attaching the texture requires binding the new framebuffer, so the caller's draw target is
    // remembered and bound again afterwards.
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &previousFramebuffer);
    glGenFramebuffers(1, &_framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _framebuffer);
    glFramebufferTextureLayer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, _id, 0, 0);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, static_cast<GLuint>(previousFramebuffer));
  }
  return _framebuffer;
}

}  // namespace draw
