#include "pictures.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <webp/encode.h>

#include <algorithm>

namespace service {

namespace {

constexpr char32_t Animals[] =
    U"🦊🐼🐯🐸🐧🦄🐳🦁🐨🐰🐻🐷🐵🦉🐙🐢🐱🐶🐺🦝🦔🦜🦋🐝🐮🐭🐹🐔🐲🦈"
    U"🐬"
    U"🦓";
constexpr int AnimalCount = std::size(Animals) - 1;

struct Colour {
  int red, green, blue;
};

constexpr Colour Colours[][2] = {{{0x8A, 0xB4, 0xFF}, {0x5B, 0x63, 0xF5}}, {{0xFF, 0xC0, 0x7A}, {0xF5, 0x8A, 0x3C}},
                                 {{0xB5, 0xF0, 0xB0}, {0x5F, 0xC4, 0x7A}}, {{0xFF, 0xC2, 0xE2}, {0xEE, 0x86, 0xBD}},
                                 {{0xA9, 0xE4, 0xF2}, {0x5A, 0xB4, 0xD4}}, {{0xD9, 0xC2, 0xFF}, {0x9B, 0x74, 0xE8}}};

static_assert((LastAnimal + 1) % AnimalCount == 0 && (LastAnimal + 1) % std::size(Colours) == 0);

std::uint8_t Mix(int one, int other, int part, int whole) {
  return static_cast<std::uint8_t>(one + (other - one) * part / whole);
}

draw::GlyphImage DrawGlyph(draw::Fonts& fonts, char32_t character) {
  const draw::Fonts::Font& font = fonts.Find(character, 400, true);
  draw::GlyphImage glyph;
  fonts.Draw(font.firstShape + FT_Get_Char_Index(font.face, character), 0, glyph);
  return glyph;
}

/// Lays a glyph over a square picture, whose side is `size`.
void Lay(const draw::GlyphImage& glyph, std::vector<std::uint8_t>& pixels, int size, int left, int top) {
  for (int y = 0; y < glyph.height; ++y) {
    for (int x = 0; x < glyph.width; ++x) {
      const std::uint8_t* above = &glyph.pixels[(y * glyph.width + x) * 4];
      std::uint8_t* below = &pixels[((y + top) * size + x + left) * 4];
      for (int channel = 0; channel < 4; ++channel) {
        below[channel] = static_cast<std::uint8_t>(below[channel] * (255 - above[3]) / 255 + above[channel]);
      }
    }
  }
}

char32_t FirstLetter(const std::string& text) {
  auto lead = static_cast<unsigned char>(text[0]);
  int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : lead >= 0xC0 ? 1 : 0;
  char32_t letter = more ? lead & (0x3F >> more) : lead;
  for (int i = 1; i <= more; ++i) {
    letter = letter << 6 | (static_cast<unsigned char>(text[i]) & 0x3F);
  }
  return letter;
}

}  // namespace

std::string MakeFile(const draw::Picture& picture, Part part, int longest) {
  WebPPicture file;
  WebPPictureInit(&file);
  file.use_argb = 1;
  file.width = picture.Width();
  file.height = picture.Height();
  int side = std::max(part.width, part.height);
  int size = std::min(side, longest);
  WebPMemoryWriter writer;
  WebPMemoryWriterInit(&writer);
  file.writer = WebPMemoryWrite;
  file.custom_ptr = &writer;
  WebPConfig config;
  bool isMade =
      WebPConfigPreset(&config, WEBP_PRESET_PICTURE, 85) &&
      WebPPictureImportRGBA(&file, picture.Pixels().data(), picture.Width() * 4) &&
      WebPPictureCrop(&file, part.x, part.y, part.width, part.height) &&
      WebPPictureRescale(&file, std::max(part.width * size / side, 1), std::max(part.height * size / side, 1)) &&
      WebPEncode(&config, &file);
  std::string bytes(reinterpret_cast<char*>(writer.mem), isMade ? writer.size : 0);
  WebPMemoryWriterClear(&writer);
  WebPPictureFree(&file);
  return bytes;
}

std::shared_ptr<const draw::Picture> DrawAnimal(draw::Fonts& fonts, int number) {
  draw::GlyphImage animal = DrawGlyph(fonts, Animals[number % AnimalCount]);
  const auto& [light, dark] = Colours[number % std::size(Colours)];
  int size = animal.width * 3 / 2;
  std::vector<std::uint8_t> pixels;
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      pixels.insert(pixels.end(), {Mix(light.red, dark.red, y, size), Mix(light.green, dark.green, y, size),
                                   Mix(light.blue, dark.blue, y, size), 255});
    }
  }
  Lay(animal, pixels, size, (size - animal.width) / 2, (size - animal.height) / 2);
  return std::make_shared<draw::Picture>(size, size, std::move(pixels));
}

std::shared_ptr<const draw::Picture> DrawEmoji(draw::Fonts& fonts, const std::string& emoji) {
  draw::GlyphImage glyph = DrawGlyph(fonts, FirstLetter(emoji));
  return std::make_shared<draw::Picture>(glyph.width, glyph.height, std::move(glyph.pixels));
}

std::shared_ptr<const draw::Picture> DrawHat(draw::Fonts& fonts, const std::string& emoji) {
  draw::GlyphImage hat = DrawGlyph(fonts, FirstLetter(emoji));
  int size = std::max(hat.width, hat.height) * 2;
  std::vector<std::uint8_t> pixels(static_cast<std::size_t>(size * size) * 4);
  Lay(hat, pixels, size, (size - hat.width) / 2, 0);
  return std::make_shared<draw::Picture>(size, size, std::move(pixels));
}

}  // namespace service
