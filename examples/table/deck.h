#pragma once

#include "card.h"

namespace table {

/// A shuffled pack, face down. It never ends: after the last card a new one is there.
class Deck : public Body {
 public:
  Deck();

  /// The uppermost card, still lying there.
  Card& Take();

  /// The lowest one.
  const Face& Trump() const { return _pack.front(); }

 private:
  void Refill();
  void ShowHeight();

  Child<Text> _left{"left"};
  std::vector<Face> _pack;
};

}  // namespace table
