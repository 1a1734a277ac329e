#pragma once

#include "engine/core/random.h"
#include "quarn_position.h"

namespace service {

/// A move in the card game.
struct QuarnMove {
  enum Kind { Attack, Defend, ThrowIn, Transfer, Take, Pass };

  Kind kind = Pass;
  int card = 0;
  int attacked = 0;  // with Defend
};

/// Somebody who plays the card game well: he keeps his trumps, gets rid of what is low, and remembers what has lain
/// open since the first card.
class QuarnOpponent {
 public:
  /// The position has what he may know. What he has seen are cards by their ordinals, or 0.
  QuarnOpponent(const QuarnPosition& position, const std::vector<int>& seen, int seat);

  /// Makes a move for a player who has to act.
  QuarnMove Choose() const;

 private:
  QuarnMove ChooseAttack() const;
  QuarnMove ChooseThrowIn() const;
  QuarnMove ChooseDefence() const;

  const QuarnPosition& _now;
  const int _seat;
  const std::vector<int>& _hand;
};

}  // namespace service
