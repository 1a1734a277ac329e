#pragma once

#include "card.h"

namespace table {

/// The cards in the middle of the table, in pairs of one and the one that beats it.
class Trick : public Body {
 public:
  /// Takes a card. It goes onto another that is near this place in space and has none yet, or else beside the others.
  void Take(Card& card, Vector near = Beside);
  static constexpr Vector Beside{1e6f, 0, 0};

  /// All of it flies away.
  void Leave();

 private:
  using Pile = std::vector<Card*>;

  void Arrange();

  std::vector<Pile> _piles;
};

/// Cards on their way out.
class Beaten : public Body {
 public:
  void Take(Card& card);
  void OnStart() override;

 private:
  int _count = 0;
};

}  // namespace table
