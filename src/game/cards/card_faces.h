#pragma once

#include <map>

#include "cards_config.h"
#include "data/card.h"
#include "engine/scene/graphics.h"

namespace client {

/// Composes the faces of cards of pictures that lie on a large one.
class CardFaces {
 public:
  struct Part {
    Sprite picture;
    Point centre;    // from the middle of the card
    float turn = 0;  // clockwise, in degrees
    Rect place;      // from the centre
    Colour tint;
  };

  /// `config` and `texture` are the texts of the two documents. Throws std::runtime_error if one can't be read.
  CardFaces(const std::string& config, const std::string& texture, const draw::Picture& atlas);

  /// What lies on a card, from below, with the letters of this language. Throws std::runtime_error if the documents
  /// lack something for it.
  std::vector<Part> Compose(data::Card card, std::string_view languageCode) const;

  /// A picture by its name, or none.
  Sprite Find(const std::string& name) const;

  /// How large a card is for which all this is told.
  Point Size() const { return _config.Size; }

  /// How the documents call them: hearts; 10, queen.
  static std::string NameOf(data::CardSuit suit);
  static std::string NameOf(data::CardValue value);

 private:
  /// A picture without its clear edges, and where it lies in the whole, which is 1 wide and 1 high.
  struct Cut {
    Sprite picture;
    Rect place;
  };

  Part Place(const CardsConfig::Picture& picture, data::Card card, std::string_view language) const;

  CardsConfig _config;
  std::map<std::string, Cut> _cuts;
};

}  // namespace client
