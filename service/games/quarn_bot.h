#pragma once

#include "quarn_position.h"

namespace service {

/// Chooses a move for a player, based on their own cards and those on the table. Saves trumps for later, gets rid of
/// low cards, and takes no more cards than necessary.
class QuarnBot {
 public:
  QuarnBot(const QuarnPosition& position, int seat);

  /// Call this only for a player who has to act.
  QuarnMove ChooseMove() const;

  /// Plays like a casual player: uses the lowest card that fits, and throws in no trumps.
  QuarnMove ChooseCarelessMove() const;

 private:
  QuarnMove ChooseThrowIn() const;
  QuarnMove ChooseDefence() const;
  std::vector<QuarnMove> PlanDefence() const;

  double EvaluateTaking() const;
  double EvaluateDefence(const std::vector<QuarnMove>& plan) const;
  double EvaluateHandWithout(int card) const;
  double EvaluateHand(double valueChange = 0, int countChange = 0) const;
  double ValueOf(int code) const;

  const QuarnPosition& _position;
  const int _seat;
  std::vector<int> _sortedHand;  // lowest card first
  double _handValue = 0;         // sum of the values of its cards
};

}  // namespace service
