#include "card_faces.h"

#include <stdexcept>

#include "engine/core/text.h"

namespace client {

namespace {

template <class T>
T FromDocument(const std::string& text) {
  auto read = json::FromText<T>(text, json::Plain);
  if (!read) {
    throw std::runtime_error("The faces of the cards can't be read: " + read.error);
  }
  return std::move(*read);
}

const auto& At(const auto& map, const std::string& key) {
  auto found = std::ranges::find(map, key, [](const auto& entry) -> const std::string& { return entry.first; });
  if (found == map.end()) {
    throw std::runtime_error("The faces of the cards lack " + key + ".");
  }
  return found->second;
}

std::string Replaced(std::string text, std::string_view placeholder, std::string_view by) {
  for (std::size_t at = 0; (at = text.find(placeholder, at)) != std::string::npos; at += by.size()) {
    text.replace(at, placeholder.size(), by);
  }
  return text;
}

/// Those of the players' languages that have letters of their own on the cards.
std::string LettersOf(std::string_view languageCode) {
  return languageCode == "ru" || languageCode == "uk" ? "ru" : languageCode == "de" ? "de" : "en";
}

}  // namespace

CardFaces::CardFaces(const std::string& config, const std::string& texture, const draw::Picture& atlas)
    : _config(FromDocument<CardsConfig>(config)) {
  for (const auto& [name, cut] : FromDocument<CardsTexture>(texture).Frames) {
    auto width = static_cast<float>(cut.SourceSize.W);
    auto height = static_cast<float>(cut.SourceSize.H);
    const CardsTexture::Frame& frame = cut.Frame;
    _cuts[name] = {
        atlas.Part(frame.X, frame.Y, frame.W, frame.H),
        {static_cast<float>(cut.SpriteSourceSize.X) / width, static_cast<float>(cut.SpriteSourceSize.Y) / height,
         static_cast<float>(frame.W) / width, static_cast<float>(frame.H) / height}};
  }
}

std::vector<CardFaces::Part> CardFaces::Compose(data::Card card, std::string_view languageCode) const {
  std::vector<std::string> templates = At(_config.Cards, NameOf(card.Suit) + "/" + NameOf(card.Value)).Use;
  for (const auto& [name, used] : _config.Templates) {
    if (used.AutoUse) {
      templates.push_back(name);
    }
  }
  std::vector<Part> parts;
  for (const std::string& name : templates) {
    for (const CardsConfig::Picture& picture : At(_config.Templates, name).Pictures) {
      Part part = Place(picture, card, LettersOf(languageCode));
      parts.push_back(part);
      if (picture.Symmetry) {
        part.centre = Point{} - part.centre;
        part.turn += 180;
        parts.push_back(part);
      }
    }
  }
  return parts;
}

CardFaces::Part CardFaces::Place(const CardsConfig::Picture& picture, data::Card card,
                                 std::string_view language) const {
  auto sprite = picture.SpriteRefs.find(std::string(language));
  const std::string& name = sprite == picture.SpriteRefs.end() ? At(picture.SpriteRefs, "default") : sprite->second;
  const Cut& cut = At(_cuts, Replaced(Replaced(name, "{suit}", NameOf(card.Suit)), "{value}", NameOf(card.Value)));
  Point size = picture.Size;
  return {cut.picture,
          {picture.Pos.x, -picture.Pos.y},
          -picture.Rot,
          {(cut.place.x - 0.5f) * size.x, (cut.place.y - 0.5f) * size.y, cut.place.width * size.x,
           cut.place.height * size.y},
          picture.SuitColor ? At(_config.SuitColors, NameOf(card.Suit)).Color : draw::White};
}

Sprite CardFaces::Find(const std::string& name) const {
  auto found = _cuts.find(name);
  return found == _cuts.end() ? nullptr : found->second.picture;
}

std::string CardFaces::NameOf(data::CardSuit suit) {
  static constexpr const char* Names[] = {"", "clubs", "spades", "hearts", "diamonds"};
  return Names[static_cast<int>(suit)];
}

std::string CardFaces::NameOf(data::CardValue value) {
  static constexpr const char* Figures[] = {"jack", "queen", "king", "ace"};
  int number = static_cast<int>(value) + 1;
  return number <= 10 ? std::to_string(number) : Figures[number - 11];
}

}  // namespace client
