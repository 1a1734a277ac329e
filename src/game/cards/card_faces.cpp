/*
 * Turns two JSON documents and an atlas into lists of placed and tinted pictures. The constructor
 * cuts the frames out of the atlas once, so that Compose only has to look them up: it collects the
 * template names of a card, and MakePart resolves each picture in those templates. On the way,
 * positions change from y up and anticlockwise angles in the JSON to y down and clockwise angles
 * in the parts.
 */
#include "card_faces.h"

#include <stdexcept>

#include "engine/core/text.h"

namespace client {

namespace {

template <class T>
T ParseDocument(const std::string& text) {
  auto document = json::FromText<T>(text, json::Plain);
  if (!document) {
    throw std::runtime_error("Can't read the card faces: " + document.error);
  }
  return std::move(*document);
}

/// Returns the value of a key. Also works for OrderedMap, which has no `find` method.
const auto& At(const auto& map, const std::string& key) {
  // Compares the first member of each pair, which works for std::map and for a vector of pairs
  // alike. The explicit return type avoids a copy of each key.
  auto found = std::ranges::find(map, key, [](const auto& entry) -> const std::string& { return entry.first; });
  if (found == map.end()) {
    throw std::runtime_error("The card faces have no entry for " + key);
  }
  return found->second;
}

std::string ReplaceAll(std::string text, std::string_view placeholder, std::string_view replacement) {
  std::size_t position = text.find(placeholder);
  while (position != std::string::npos) {
    text.replace(position, placeholder.size(), replacement);
    // Continues after the inserted text, so that a replacement is never searched itself.
    // `placeholder` must not be empty, or the loop would not end.
    position = text.find(placeholder, position + replacement.size());
  }
  return text;
}

/// Returns the language of the letters on the cards, such as K for king. The cards exist in Russian, German and
/// English.
std::string GetFaceLanguage(std::string_view languageCode) {
  if (languageCode == "ru" || languageCode == "uk") {
    return "ru";
  }
  return languageCode == "de" ? "de" : "en";
}

}  // namespace

CardFaces::CardFaces(const std::string& configJson, const std::string& textureJson, const draw::Picture& atlas)
    : _config(ParseDocument<CardsConfig>(configJson)) {
  const auto texture = ParseDocument<CardsTexture>(textureJson);
  for (const auto& [name, entry] : texture.Frames) {
    const CardsTexture::Frame& frame = entry.Frame;
    auto fullWidth = static_cast<float>(entry.SourceSize.W);
    auto fullHeight = static_cast<float>(entry.SourceSize.H);
    // For example, a picture of 100 x 200 that was trimmed to 80 x 160 at (10, 20) gets the bounds
    // 0.1, 0.1, 0.8, 0.8.
    Rect relativeBounds{static_cast<float>(entry.SpriteSourceSize.X) / fullWidth,
                        static_cast<float>(entry.SpriteSourceSize.Y) / fullHeight,
                        static_cast<float>(frame.W) / fullWidth, static_cast<float>(frame.H) / fullHeight};
    _trimmedPictures[name] = {atlas.Crop(frame.X, frame.Y, frame.W, frame.H), relativeBounds};
  }
}

std::vector<CardFaces::Part> CardFaces::Compose(data::Card card, std::string_view languageCode) const {
  std::vector<std::string> templateNames = At(_config.Cards, NameOf(card.Suit) + "/" + NameOf(card.Value)).Use;
  for (const auto& [name, faceTemplate] : _config.Templates) {
    // These names follow the card's own, so the pictures of AutoUse templates lie on top of the
    // others.
    if (faceTemplate.AutoUse) {
      templateNames.push_back(name);
    }
  }
  std::vector<Part> parts;
  for (const std::string& name : templateNames) {
    for (const CardsConfig::Picture& picture : At(_config.Templates, name).Pictures) {
      Part part = MakePart(picture, card, GetFaceLanguage(languageCode));
      parts.push_back(part);
      if (picture.Symmetry) {
        // Negating both coordinates is a half turn around the card's centre: a part at (60, -90)
        // with angle 0 gets a copy at (-60, 90) with angle 180.
        Part rotatedPart = part;
        rotatedPart.centre = Point{} - part.centre;
        rotatedPart.angle = part.angle + 180;
        parts.push_back(rotatedPart);
      }
    }
  }
  return parts;
}

CardFaces::Part CardFaces::MakePart(const CardsConfig::Picture& picture, data::Card card,
                                    std::string_view language) const {
  auto localizedName = picture.SpriteRefs.find(std::string(language));
  // A language without its own entry falls back to "default". If that is missing too, At throws.
  std::string name =
      localizedName == picture.SpriteRefs.end() ? At(picture.SpriteRefs, "default") : localizedName->second;
  name = ReplaceAll(name, "{suit}", NameOf(card.Suit));
  name = ReplaceAll(name, "{value}", NameOf(card.Value));
  const auto& [sprite, relativeBounds] = At(_trimmedPictures, name);
  float clockwiseAngle = -picture.Rot;
  // The bounds become offsets from the centre of the untrimmed picture, so trimming doesn't move
  // the visible part. With relative bounds 0.1, 0.1, 0.8, 0.8 and a size of 50 x 80, they are -20,
  // -32, 40, 64.
  return {.picture = sprite,
          .centre = {picture.Pos.x, -picture.Pos.y},
          .angle = clockwiseAngle,
          .bounds = {(relativeBounds.x - 0.5f) * picture.Size.x, (relativeBounds.y - 0.5f) * picture.Size.y,
                     relativeBounds.width * picture.Size.x, relativeBounds.height * picture.Size.y},
          .tint = picture.SuitColor ? At(_config.SuitColors, NameOf(card.Suit)).Color : draw::White};
}

Sprite CardFaces::FindPicture(const std::string& name) const {
  auto found = _trimmedPictures.find(name);
  return found == _trimmedPictures.end() ? nullptr : found->second.picture;
}

std::string CardFaces::NameOf(data::CardSuit suit) {
  // The numeric value of the suit is the index, so 1 gives "clubs" and 4 gives "diamonds". The
  // order must match the enum.
  static constexpr const char* Names[] = {"", "clubs", "spades", "hearts", "diamonds"};
  return Names[static_cast<int>(suit)];
}

std::string CardFaces::NameOf(data::CardValue value) {
  static constexpr const char* FaceCardNames[] = {"jack", "queen", "king", "ace"};
  // The enum is one below the number on the card: 1 gives "2", 9 gives "10", 10 gives "jack" and
  // 13 gives "ace", the last valid value.
  int number = static_cast<int>(value) + 1;
  return number <= 10 ? std::to_string(number) : FaceCardNames[number - 11];
}

}  // namespace client
