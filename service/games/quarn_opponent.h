#pragma once

#include "quarn_position.h"

namespace service {

/// Finds a move for a player by his own cards and what lies on the table. He keeps his trumps, gets rid of what is low,
/// and takes no more than he must.
class QuarnOpponent {
 public:
  QuarnOpponent(const QuarnPosition& now, int seat);

  /// For a player who has to act.
  QuarnMove Choose() const;

  /// Chooses as many do: the lowest card that fits, and trumps for nothing but to beat.
  QuarnMove ChooseCasually() const;

 private:
  QuarnMove ThrowIn() const;
  QuarnMove Defend() const;
  std::vector<QuarnMove> PlanDefence() const;

  double ValueOf(int card) const;
  double Judge(double valueChange, int countChange) const;

  const QuarnPosition& _now;
  const int _seat;
  std::vector<int> _hand;  // the lowest first
  double _value = 0;       // of the whole hand
};

}  // namespace service
