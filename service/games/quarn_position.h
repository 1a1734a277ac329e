#pragma once

#include <string_view>
#include <vector>

#include "data/quarn.h"

namespace service {

struct QuarnMove {
  enum Kind { Attack, ThrowIn, Transfer, Defend, Take, Pass };

  Kind kind = Pass;
  int card = 0;
  int attackCard = 0;  // the card that Defend beats
};

/// The state of a card game and the moves that its rules allow. The client's TableCardsZone class follows the same
/// rules.
struct QuarnPosition {
  using State = data::QuarnRoomPlayerGameplayState;

  static constexpr int HandSize = 6;  // players draw until they have this many cards
  static constexpr State WaitingState = State::Cuckold;

  data::QuarnSettings settings;
  data::QuarnRoomGameData table;
  std::vector<data::QuarnRoomPlayerGameData> players;  // by seat
  int defender = 0;  // seat of the defender, who may be taking the cards or have no cards left

  /// Returns the key of the error, or an empty string if the move is allowed.
  std::string_view FindError(int seat, const QuarnMove& move) const;
  bool IsAllowed(int seat, const QuarnMove& move) const { return FindError(seat, move).empty(); }

  /// Returns all allowed moves.
  std::vector<QuarnMove> FindMoves(int seat) const;

  /// Returns the next seat whose player is still in the game.
  int NextSeat(int seat) const;
  bool IsOut(int seat) const { return players[seat].State == State::Finisher; }
  bool IsTaking() const { return players[defender].State == State::Taker; }
  bool IsNextToDefender(int seat) const;

  data::CardSuit Trump() const { return table.TrumpSuit(); }
  int CountUnbeaten() const;

  /// Returns true if the defender has more cards than there are left to beat.
  bool HasDefenderSpareCard() const { return CountUnbeaten() < players[defender].CardsCount; }
  bool CanAttackContinue() const { return table.HasAttackSlots() && HasDefenderSpareCard(); }

  /// Returns true if at most one player has cards left, unless that player is a defender who can still play them all,
  /// which would end the game in a draw.
  bool IsDecided() const;

 private:
  std::string_view FindAttackError(int seat, int card) const;
  std::string_view FindThrowInError(int seat, int card) const;
  std::string_view FindTransferError(int seat, int card) const;
  std::string_view FindDefenceError(int seat, int attackCard, int card) const;
  std::string_view FindTakeError(int seat) const;
  std::string_view FindPassError(int seat) const;
  bool Holds(int seat, int card) const;
  bool HasValueOnTable(int card) const;
};

}  // namespace service
