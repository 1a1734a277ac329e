#pragma once

#include <string>
#include <vector>

#include "data/quarn.h"

namespace service {

/// How a card game stands, and what its rules allow there. The cards of others can be missing: what a player may do is
/// told by his own and by what lies open. The checks answer with an empty text, or with the key of what is wrong.
struct QuarnPosition {
  using State = data::QuarnRoomPlayerGameplayState;

  data::QuarnSettings settings;
  data::QuarnRoomGameData table;
  std::vector<data::QuarnRoomPlayerGameData> players;  // by seats
  int defender = 0;                                    // also when he takes, or has beaten with his last card

  std::string CheckAttack(int seat, int card) const;
  std::string CheckDefence(int seat, int attacked, int defending) const;
  std::string CheckThrowIn(int seat, int card) const;
  std::string CheckTransfer(int seat, int card) const;
  std::string CheckTake(int seat) const;
  std::string CheckPass(int seat) const;

  /// The next one who is still in the game.
  int Next(int seat) const;
  bool IsOut(int seat) const { return players[seat].State == State::Finisher; }
  bool IsTaking() const { return players[defender].State == State::Taker; }
  bool IsNeighbour(int seat) const;  // of the defender

  data::CardSuit Trump() const { return data::AsCard(table.TrumpCard.value_or(0)).Suit; }
  int CountUnbeaten() const;

  /// Whether there is room for one more attack, and the defender has a card for it.
  bool CanTakeAttack() const { return table.HasAttackSlots() && CountUnbeaten() < players[defender].CardsCount; }

  /// Whether it is clear who has lost, if anybody. The last one with cards has, unless he can still beat with all.
  bool IsDecided() const;

 private:
  bool Holds(int seat, int card) const;
  bool HasValueOnTable(int card) const;
};

}  // namespace service
