#pragma once

#include <string_view>
#include <vector>

#include "data/quarn.h"

namespace service {

struct QuarnMove {
  enum Kind { Attack, ThrowIn, Transfer, Defend, Take, Pass };

  Kind kind = Pass;
  int card = 0;
  int attacked = 0;  // which the card beats
};

/// How a card game stands, and what its rules allow there. Clients offer only what their TableCardsZone allows, too.
struct QuarnPosition {
  using State = data::QuarnRoomPlayerGameplayState;

  static constexpr int HandSize = 6;  // up to which players draw

  data::QuarnSettings settings;
  data::QuarnRoomGameData table;
  std::vector<data::QuarnRoomPlayerGameData> players;  // by seats
  int defender = 0;                                    // also when he takes, or has beaten with his last card

  /// Empty, or the key of what is wrong with the move.
  std::string_view Check(int seat, const QuarnMove& move) const;

  /// All that are right.
  std::vector<QuarnMove> FindMoves(int seat) const;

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
  std::string_view CheckAttack(int seat, int card) const;
  std::string_view CheckThrowIn(int seat, int card) const;
  std::string_view CheckTransfer(int seat, int card) const;
  std::string_view CheckDefence(int seat, int attacked, int card) const;
  std::string_view CheckTake(int seat) const;
  std::string_view CheckPass(int seat) const;
  bool Holds(int seat, int card) const;
  bool HasValueOnTable(int card) const;
};

}  // namespace service
