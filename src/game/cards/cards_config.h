#pragma once

#include <map>
#include <stdexcept>

#include "client.h"
#include "engine/draw/canvas.h"
#include "engine/json/json.h"

// The two documents that say what the faces of cards look like.

namespace client {

/// A list of numbers, of which the first ones count. It is only read.
struct Numbers {
  static void Read(const json::Reader& reader, draw::Point& value);
  static void Read(const json::Reader& reader, draw::Colour& value);
  [[noreturn]] static void Write(json::Writer&, const auto&) {
    throw std::logic_error("Writing is not supported for this converter.");
  }
};

struct SuitColor {
  draw::Colour Color{};
};

inline void Read(const json::Reader& reader, SuitColor& color) { Numbers::Read(reader, color.Color); }
inline void Write(json::Writer& writer, const SuitColor& color) { Numbers::Write(writer, color.Color); }

/// A map that keeps the order of its document.
template <class T>
struct InOrder : std::vector<std::pair<std::string, T>> {
  using key_type = std::string;
  using mapped_type = T;

  T& operator[](std::string key) { return this->emplace_back(std::move(key), T()).second; }
};

/// Templates say which pictures lie where on a face, and each card says which templates it uses. Sizes and places are
/// those of the document, from the middle of the card to the right and up.
struct CardsConfig {
  struct Picture {
    std::string Name;
    draw::Point Size{};  // of the picture with its clear edges
    draw::Point Pos{};
    float Rot = 0;          // against the clock, in degrees
    bool Symmetry = false;  // there is a second one, as if the card were turned by half
    bool SuitColor = false;
    std::map<std::string, std::string> SpriteRefs{};  // by language; {suit} and {value} stand for those of the card

    JSON(Name, As<Numbers>(Size), As<Numbers>(Pos), Rot, Symmetry, SuitColor, SpriteRefs)
  };

  struct Template {
    bool AutoUse = false;  // on all cards
    std::vector<Picture> Pictures{};

    JSON(AutoUse, Pictures)
  };

  struct CardConfig {
    std::vector<std::string> Use{};

    JSON(Use)
  };

  draw::Point Size{};
  std::map<std::string, SuitColor> SuitColors{};
  InOrder<Template> Templates{};
  std::map<std::string, CardConfig> Cards{};  // clubs/2, hearts/queen

  JSON(As<Numbers>(Size), SuitColors, Templates, Cards)
};

/// Where the pictures lie on a large one.
struct CardsTexture {
  struct Frame {
    int X = 0;
    int Y = 0;
    int W = 0;
    int H = 0;

    JSON(X, Y, W, H)
  };

  struct CardTexture {
    CardsTexture::Frame Frame{};             // what is left without clear edges
    CardsTexture::Frame SpriteSourceSize{};  // where that lies in the whole
    CardsTexture::Frame SourceSize{};        // of the whole

    JSON(Frame, SpriteSourceSize, SourceSize)
  };

  std::map<std::string, CardTexture> Frames{};

  JSON(Frames)
};

}  // namespace client
