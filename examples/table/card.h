#pragma once

#include "table.h"

namespace table {

struct Face {
  enum Suit { Clubs, Spades, Hearts, Diamonds };

  Suit suit = Clubs;
  int rank = 6;  // up to 14, the ace

  auto operator<=>(const Face&) const = default;
};

class Card : public Piece {
 public:
  const Face& GetFace() const { return _face; }
  void Show(const Face& face);

  /// Its number among its neighbours. While it flies it is over all of them.
  void SetPlace(int place) { _place = place; }

  void OnLateUpdate() override;

 private:
  Child<Text> _rank{"rank"};
  Child<Text> _suit{"suit"};
  Child<Text> _emblem{"emblem"};
  Setting<Colour> _black{"black"};
  Setting<Colour> _red{"red"};
  Face _face;
  int _place = 0;
};

}  // namespace table
