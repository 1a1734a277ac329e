#pragma once

#include <map>
#include <stdexcept>

#include "client.h"
#include "engine/draw/canvas.h"
#include "engine/json/json.h"

// The structure of the two JSON files from which the card faces are composed.

namespace client {

/// JSON converter that reads a point or a colour from a list of numbers, ignoring extra ones. Writing throws.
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

/// A map that keeps the order of the JSON file, because the templates for all cards are drawn in that order.
template <class T>
struct OrderedMap : std::vector<std::pair<std::string, T>> {
  using key_type = std::string;
  using mapped_type = T;

  /// Always adds an entry, because the JSON reader calls this only once for each key.
  T& operator[](std::string key) { return this->emplace_back(std::move(key), T()).second; }
};

/// Describes all card faces. Templates define where pictures are placed on a card, and each card lists the templates
/// that it uses. Positions are relative to the centre of the card; x points right, y points up.
struct CardsConfig {
  struct Picture {
    std::string Name;
    draw::Point Size{};  // including transparent edges
    draw::Point Pos{};
    float Rot = 0;          // anticlockwise, in degrees
    bool Symmetry = false;  // adds a copy, rotated by 180 degrees around the centre of the card
    bool SuitColor = false;
    std::map<std::string, std::string> SpriteRefs{};  // by language or "default"; may contain {suit} and {value}

    JSON(Name, As<Numbers>(Size), As<Numbers>(Pos), Rot, Symmetry, SuitColor, SpriteRefs)
  };

  struct Template {
    bool AutoUse = false;  // applies to all cards
    std::vector<Picture> Pictures{};

    JSON(AutoUse, Pictures)
  };

  struct CardConfig {
    std::vector<std::string> Use{};

    JSON(Use)
  };

  draw::Point Size{};
  std::map<std::string, SuitColor> SuitColors{};
  OrderedMap<Template> Templates{};
  std::map<std::string, CardConfig> Cards{};  // by name, such as "clubs/2" or "hearts/queen"

  JSON(As<Numbers>(Size), SuitColors, Templates, Cards)
};

/// The positions of the pictures in the texture atlas.
struct CardsTexture {
  struct Frame {
    int X = 0;
    int Y = 0;
    int W = 0;
    int H = 0;

    JSON(X, Y, W, H)
  };

  struct CardTexture {
    CardsTexture::Frame Frame{};             // in the atlas, without transparent edges
    CardsTexture::Frame SpriteSourceSize{};  // position of the frame within the untrimmed picture
    CardsTexture::Frame SourceSize{};        // of the untrimmed picture

    JSON(Frame, SpriteSourceSize, SourceSize)
  };

  std::map<std::string, CardTexture> Frames{};

  JSON(Frames)
};

}  // namespace client
