#pragma once

#include <map>

#include "cards_config.h"
#include "data/card.h"
#include "engine/scene/graphics.h"

namespace client {

/// Composes card faces from pictures in an atlas.
class CardFaces {
 public:
  struct Part {
    Sprite picture;
    Point centre;     // relative to the centre of the card
    float angle = 0;  // clockwise, in degrees
    Rect bounds;      // relative to `centre`
    Colour tint;
  };

  /// Parses the contents of CardConfig.json and CardTexture.json. Throws std::runtime_error if they are invalid.
  CardFaces(const std::string& configJson, const std::string& textureJson, const draw::Picture& atlas);

  /// Returns the parts of a card face from bottom to top, with letters in the given language. Throws std::runtime_error
  /// if any part is missing from the JSON files.
  std::vector<Part> Compose(data::Card card, std::string_view languageCode) const;

  /// Returns a picture by its name, or null.
  Sprite FindPicture(const std::string& name) const;

  /// The size of a card, in the same units as the positions of its parts.
  Point Size() const { return _config.Size; }

  /// Returns the name of a suit or value in the JSON files, such as "hearts", "10" or "queen".
  static std::string NameOf(data::CardSuit suit);
  static std::string NameOf(data::CardValue value);

 private:
  /// A picture without its transparent edges.
  struct TrimmedPicture {
    Sprite picture;
    Rect relativeBounds;  // within the untrimmed picture, as fractions of its size
  };

  Part MakePart(const CardsConfig::Picture& picture, data::Card card, std::string_view language) const;

  CardsConfig _config;
  std::map<std::string, TrimmedPicture> _trimmedPictures;
};

}  // namespace client
