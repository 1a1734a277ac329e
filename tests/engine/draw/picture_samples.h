/*
 * Encodes one simple test image as PNG, JPEG or WebP, in the size that a test asks for and without
 * files on disk. The encoders share the same source pixels, so a test knows which colour to expect
 * whatever the format. Memory that the JPEG and WebP libraries allocate is copied into a vector
 * and then freed by the library it came from.
 */
#pragma once

#include <png.h>
#include <turbojpeg.h>
#include <webp/encode.h>

#include <cstdint>
#include <vector>

/// Sample pictures in several formats.
namespace samples {

using Bytes = std::vector<std::uint8_t>;

/// Returns RGBA pixels: blue, with a red top-left quarter.
inline Bytes MakePixels(int width, int height) {
  Bytes pixels;
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      bool isRed = x < width / 2 && y < height / 2;
      pixels.insert(pixels.end(),
                    {isRed ? std::uint8_t{255} : std::uint8_t{0}, 0, isRed ? std::uint8_t{0} : std::uint8_t{255}, 255});
    }
  }
  return pixels;
}

inline Bytes MakePng(int width, int height) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(width);
  image.height = static_cast<png_uint_32>(height);
  image.format = PNG_FORMAT_RGBA;
  Bytes pixels = MakePixels(width, height);
  // This is an upper bound for the buffer. Writing the picture replaces it with the real size, to
  // which the vector is then cut.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  Bytes png(size);
  png_image_write_to_memory(&image, png.data(), &size, 0, pixels.data(), 0, nullptr);
  png.resize(size);
  return png;
}

/// Returns a photo with an orientation in its EXIF data.
inline Bytes MakeJpeg(int width, int height, std::uint8_t orientation, int flags = 0) {
  Bytes pixels = MakePixels(width, height);
  tjhandle writer = tjInitCompress();
  unsigned char* out = nullptr;
  unsigned long size = 0;
  // Without colour subsampling, the border between red and blue stays sharp enough to test pixels
  // near it.
  tjCompress2(writer, pixels.data(), width, 0, height, TJPF_RGBA, &out, &size, TJSAMP_444, 95, flags);
  Bytes jpeg(out, out + size);
  tjFree(out);
  tjDestroy(writer);
  const Bytes exif{0xFF, 0xE1, 0,    34,   'E', 'x', 'i', 'f', 0, 0, 'M', 'M',         0, 42, 0, 0, 0, 8,
                   0,    1,    0x01, 0x12, 0,   3,   0,   0,   0, 1, 0,   orientation, 0, 0,  0, 0, 0, 0};
  // The first two bytes are the start marker, which must remain at the front of the file.
  jpeg.insert(jpeg.begin() + 2, exif.begin(), exif.end());
  return jpeg;
}

inline Bytes MakeWebp(int width, int height, bool isLossless) {
  Bytes pixels = MakePixels(width, height);
  std::uint8_t* out = nullptr;
  std::size_t size = isLossless ? WebPEncodeLosslessRGBA(pixels.data(), width, height, width * 4, &out)
                                : WebPEncodeRGBA(pixels.data(), width, height, width * 4, 75, &out);
  Bytes webp(out, out + size);
  WebPFree(out);
  return webp;
}

}  // namespace samples
