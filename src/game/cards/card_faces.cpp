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

const auto& At(const auto& map, const std::string& key) {
  auto found = std::ranges::find(map, key, [](const auto& entry) -> const std::string& { return entry.first; });
  if (found == map.end()) {
    throw std::runtime_error("The card faces have no entry for " + key);
  }
  return found->second;
}

std::string ReplaceAll(std::string text, std::string_view placeholder, std::string_view replacement) {
  for (std::size_t position = 0; (position = text.find(placeholder, position)) != std::string::npos;
       position += replacement.size()) {
    text.replace(position, placeholder.size(), replacement);
  }
  return text;
}

/// Maps the player's language to a language that has its own card letters.
std::string GetFaceLanguage(std::string_view languageCode) {
  return languageCode == "ru" || languageCode == "uk" ? "ru" : languageCode == "de" ? "de" : "en";
}

}  // namespace

CardFaces::CardFaces(const std::string& config, const std::string& texture, const draw::Picture& atlas)
    : _config(ParseDocument<CardsConfig>(config)) {
  for (const auto& [name, entry] : ParseDocument<CardsTexture>(texture).Frames) {
    auto width = static_cast<float>(entry.SourceSize.W);
    auto height = static_cast<float>(entry.SourceSize.H);
    const CardsTexture::Frame& frame = entry.Frame;
    _trimmedPictures[name] = {
        atlas.Crop(frame.X, frame.Y, frame.W, frame.H),
        {static_cast<float>(entry.SpriteSourceSize.X) / width, static_cast<float>(entry.SpriteSourceSize.Y) / height,
         static_cast<float>(frame.W) / width, static_cast<float>(frame.H) / height}};
  }
}

std::vector<CardFaces::Part> CardFaces::Compose(data::Card card, std::string_view languageCode) const {
  std::vector<std::string> templates = At(_config.Cards, NameOf(card.Suit) + "/" + NameOf(card.Value)).Use;
  for (const auto& [name, faceTemplate] : _config.Templates) {
    if (faceTemplate.AutoUse) {
      templates.push_back(name);
    }
  }
  std::vector<Part> parts;
  for (const std::string& name : templates) {
    for (const CardsConfig::Picture& picture : At(_config.Templates, name).Pictures) {
      Part part = MakePart(picture, card, GetFaceLanguage(languageCode));
      parts.push_back(part);
      if (picture.Symmetry) {
        part.centre = Point{} - part.centre;
        part.angle += 180;
        parts.push_back(part);
      }
    }
  }
  return parts;
}

CardFaces::Part CardFaces::MakePart(const CardsConfig::Picture& picture, data::Card card,
                                    std::string_view language) const {
  auto sprite = picture.SpriteRefs.find(std::string(language));
  const std::string& name = sprite == picture.SpriteRefs.end() ? At(picture.SpriteRefs, "default") : sprite->second;
  const TrimmedPicture& trimmedPicture =
      At(_trimmedPictures, ReplaceAll(ReplaceAll(name, "{suit}", NameOf(card.Suit)), "{value}", NameOf(card.Value)));
  Point size = picture.Size;
  return {trimmedPicture.picture,
          {picture.Pos.x, -picture.Pos.y},
          -picture.Rot,
          {(trimmedPicture.relativeBounds.x - 0.5f) * size.x, (trimmedPicture.relativeBounds.y - 0.5f) * size.y,
           trimmedPicture.relativeBounds.width * size.x, trimmedPicture.relativeBounds.height * size.y},
          picture.SuitColor ? At(_config.SuitColors, NameOf(card.Suit)).Color : draw::White};
}

Sprite CardFaces::FindPicture(const std::string& name) const {
  auto found = _trimmedPictures.find(name);
  return found == _trimmedPictures.end() ? nullptr : found->second.picture;
}

std::string CardFaces::NameOf(data::CardSuit suit) {
  static constexpr const char* Names[] = {"", "clubs", "spades", "hearts", "diamonds"};
  return Names[static_cast<int>(suit)];
}

std::string CardFaces::NameOf(data::CardValue value) {
  static constexpr const char* FaceCardNames[] = {"jack", "queen", "king", "ace"};
  int number = static_cast<int>(value) + 1;
  return number <= 10 ? std::to_string(number) : FaceCardNames[number - 11];
}

}  // namespace client
