/*
 * Encodes parts of pictures as WebP, finds the visible part of a picture, and makes avatars by
 * drawing animals on colour gradients. GetFile derives an animal and a pair of colours from one
 * number, passes the loaded animal through DrawOnGradient and EncodeWebP, and keeps the bytes in
 * _fileCache. Drawing works on premultiplied pixels, which EncodeWebP converts before libwebp gets
 * them. GetFile changes the cache without a lock, so calls on one object must not overlap.
 */
#include "pictures.h"

#include <webp/encode.h>

#include <algorithm>

namespace service {

namespace {

struct Colour {
  int red, green, blue;
};

constexpr Colour Colours[][2] = {{{0x8A, 0xB4, 0xFF}, {0x5B, 0x63, 0xF5}}, {{0xFF, 0xC0, 0x7A}, {0xF5, 0x8A, 0x3C}},
                                 {{0xB5, 0xF0, 0xB0}, {0x5F, 0xC4, 0x7A}}, {{0xFF, 0xC2, 0xE2}, {0xEE, 0x86, 0xBD}},
                                 {{0xA9, 0xE4, 0xF2}, {0x5A, 0xB4, 0xD4}}, {{0xD9, 0xC2, 0xFF}, {0x9B, 0x74, 0xE8}}};

/// Draws a picture on a vertical gradient. The picture's colours are premultiplied.
draw::Picture DrawOnGradient(const draw::Picture& picture, const Colour& topColour, const Colour& bottomColour) {
  std::vector<std::uint8_t> pixels(picture.Pixels().begin(), picture.Pixels().end());
  std::uint8_t* pixel = pixels.data();
  for (int y = 0; y < picture.Height(); ++y) {
    // Red going from 138 to 91 is 138 - 23 = 115 at row 128 of 256.
    auto mix = [&](int top, int bottom) {
      return static_cast<std::uint8_t>(top + (bottom - top) * y / picture.Height());
    };
    const std::uint8_t background[] = {mix(topColour.red, bottomColour.red), mix(topColour.green, bottomColour.green),
                                       mix(topColour.blue, bottomColour.blue), 255};
    for (int x = 0; x < picture.Width(); ++x, pixel += 4) {
      int transparency = 255 - pixel[3];
      for (int channel = 0; channel < 4; ++channel) {
        // The picture's channels already include its alpha, so only the background is scaled: 100
        // at alpha 128 over 200 gives 100 + 99 = 199. Alpha itself becomes 255.
        pixel[channel] = static_cast<std::uint8_t>(pixel[channel] + background[channel] * transparency / 255);
      }
    }
  }
  return {picture.Width(), picture.Height(), std::move(pixels)};
}

}  // namespace

std::string EncodeWebP(const draw::Picture& picture, PixelRect part, int maxSide) {
  // The part needs a side above zero, as longerSide is a divisor. With a maxSide of 256, 1000 x
  // 500 becomes 256 x 128, and 1000 x 2 becomes 256 x 1.
  int longerSide = std::max(part.width, part.height);
  int newLongerSide = std::min(longerSide, maxSide);
  int newWidth = std::max(part.width * newLongerSide / longerSide, 1);
  int newHeight = std::max(part.height * newLongerSide / longerSide, 1);

  WebPPicture file;
  WebPPictureInit(&file);
  file.use_argb = 1;
  file.width = picture.Width();
  file.height = picture.Height();
  WebPMemoryWriter writer;
  WebPMemoryWriterInit(&writer);
  file.writer = WebPMemoryWrite;
  file.custom_ptr = &writer;
  WebPConfig config;
  bool isConfigured = WebPConfigPreset(&config, WEBP_PRESET_PICTURE, 85);
  // Has to follow the preset, which fills in the whole config.
  config.method = 0;  // the fastest method, because a client is waiting

  std::vector<std::uint8_t> pixels = picture.UnpremultipliedPixels();
  // Cropping comes before scaling because `part` is in source pixels. The first failure skips the
  // remaining steps and leads to an empty string.
  bool isEncoded = isConfigured && WebPPictureImportRGBA(&file, pixels.data(), picture.Width() * 4) &&
                   WebPPictureCrop(&file, part.x, part.y, part.width, part.height) &&
                   WebPPictureRescale(&file, newWidth, newHeight) && WebPEncode(&config, &file);
  std::string bytes(reinterpret_cast<char*>(writer.mem), isEncoded ? writer.size : 0);
  WebPMemoryWriterClear(&writer);
  WebPPictureFree(&file);
  return bytes;
}

PixelRect FindVisibleRect(const draw::Picture& picture) {
  int left = picture.Width();
  int top = picture.Height();
  // Right and bottom are exclusive: a single visible pixel at (3, 5) gives {3, 5, 1, 1}.
  int right = 0;
  int bottom = 0;
  for (int y = 0; y < picture.Height(); ++y) {
    for (int x = 0; x < picture.Width(); ++x) {
      auto pixel = static_cast<std::size_t>(y * picture.Width() + x) * 4;
      std::uint8_t alpha = picture.Pixels()[pixel + 3];
      if (alpha > 0) {
        left = std::min(left, x);
        top = std::min(top, y);
        right = std::max(right, x + 1);
        bottom = std::max(bottom, y + 1);
      }
    }
  }
  return {left, top, right - left, bottom - top};
}

DefaultAvatars::DefaultAvatars() {
  std::error_code error;
  for (const auto& file : std::filesystem::directory_iterator("made/faces", error)) {
    _animals.push_back(file.path());
  }
  // The order of a directory is unspecified; sorting ties each number to the same animal.
  std::ranges::sort(_animals);
}

std::string DefaultAvatars::GetFile(std::size_t number, int maxSide) {
  if (_animals.empty()) {
    return "";
  }
  // With 10 animals there are 60 avatars: 73 becomes 13, which is animal 3 with colour pair 1.
  std::size_t avatarIndex = number % (_animals.size() * std::size(Colours));
  // Adds an empty entry if there is none. A failed load or encoding leaves it empty, so the next
  // call tries again.
  std::string& file = _fileCache[{avatarIndex, maxSide}];
  if (!file.empty()) {
    return file;
  }
  const std::filesystem::path& largePicture = _animals[avatarIndex % _animals.size()];
  const std::filesystem::path smallPicture = "made/pictures" / largePicture.filename();  // loads much faster
  constexpr int SmallPictureSide = 256;
  auto animal = draw::Picture::Load(maxSide > SmallPictureSide ? largePicture : smallPicture);
  if (animal) {
    const auto& [topColour, bottomColour] = Colours[avatarIndex / _animals.size()];
    PixelRect wholePicture{0, 0, animal->Width(), animal->Height()};
    file = EncodeWebP(DrawOnGradient(*animal, topColour, bottomColour), wholePicture, maxSide);
  }
  return file;
}

}  // namespace service
