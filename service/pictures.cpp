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

std::uint8_t Mix(int one, int other, int part, int whole) {
  return static_cast<std::uint8_t>(one + (other - one) * part / whole);
}

/// Draws a picture on a vertical gradient.
draw::Picture DrawOnGradient(const draw::Picture& picture, const Colour& topColour, const Colour& bottomColour) {
  std::vector<std::uint8_t> pixels(picture.Pixels().begin(), picture.Pixels().end());
  std::uint8_t* pixel = pixels.data();
  for (int y = 0; y < picture.Height(); ++y) {
    const std::uint8_t background[] = {Mix(topColour.red, bottomColour.red, y, picture.Height()),
                                       Mix(topColour.green, bottomColour.green, y, picture.Height()),
                                       Mix(topColour.blue, bottomColour.blue, y, picture.Height()), 255};
    for (int x = 0; x < picture.Width(); ++x, pixel += 4) {
      int transparency = 255 - pixel[3];
      for (int channel = 0; channel < 4; ++channel) {
        pixel[channel] = static_cast<std::uint8_t>(pixel[channel] + background[channel] * transparency / 255);
      }
    }
  }
  return {picture.Width(), picture.Height(), std::move(pixels)};
}

}  // namespace

std::string EncodeWebP(const draw::Picture& picture, PixelRect part, int maxSide) {
  WebPPicture file;
  WebPPictureInit(&file);
  file.use_argb = 1;
  file.width = picture.Width();
  file.height = picture.Height();
  int side = std::max(part.width, part.height);
  int size = std::min(side, maxSide);
  WebPMemoryWriter writer;
  WebPMemoryWriterInit(&writer);
  file.writer = WebPMemoryWrite;
  file.custom_ptr = &writer;
  WebPConfig config;
  bool isEncoded = WebPConfigPreset(&config, WEBP_PRESET_PICTURE, 85);
  config.method = 0;  // the fastest method, because a client is waiting
  isEncoded =
      isEncoded && WebPPictureImportRGBA(&file, picture.Pixels().data(), picture.Width() * 4) &&
      WebPPictureCrop(&file, part.x, part.y, part.width, part.height) &&
      WebPPictureRescale(&file, std::max(part.width * size / side, 1), std::max(part.height * size / side, 1)) &&
      WebPEncode(&config, &file);
  std::string bytes(reinterpret_cast<char*>(writer.mem), isEncoded ? writer.size : 0);
  WebPMemoryWriterClear(&writer);
  WebPPictureFree(&file);
  return bytes;
}

PixelRect FindVisibleRect(const draw::Picture& picture) {
  int left = picture.Width();
  int top = picture.Height();
  int right = 0;
  int bottom = 0;
  for (int y = 0; y < picture.Height(); ++y) {
    for (int x = 0; x < picture.Width(); ++x) {
      if (picture.Pixels()[static_cast<std::size_t>(y * picture.Width() + x) * 4 + 3] > 0) {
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
  std::ranges::sort(_animals);
}

std::string DefaultAvatars::GetFile(std::size_t number, int maxSide) {
  if (_animals.empty()) {
    return "";
  }
  std::size_t animalIndex = number % _animals.size();
  std::size_t colourIndex = number / _animals.size() % std::size(Colours);
  std::string& file = _fileCache[{colourIndex * _animals.size() + animalIndex, maxSide}];
  if (file.empty()) {
    // Only photos need the picture in full resolution, which would take too long to load for each small avatar.
    bool isPhoto = maxSide > 256;
    if (auto face =
            draw::Picture::Load(isPhoto ? _animals[animalIndex] : "made/pictures" / _animals[animalIndex].filename())) {
      const auto& [topColour, bottomColour] = Colours[colourIndex];
      file = EncodeWebP(DrawOnGradient(*face, topColour, bottomColour), {0, 0, face->Width(), face->Height()}, maxSide);
    }
  }
  return file;
}

}  // namespace service
