/*
 * Decides which moves the rules allow in a given position, without ever changing it. FindError
 * picks the check for the kind of move, and that check goes through its conditions in a fixed
 * order and returns the key of the first one that fails, or an empty string. FindMoves puts each
 * candidate through the same checks, so a listed move can't be refused while the position stays
 * the same. The checks share small helpers that read the seats, the table and the defender.
 */
#include "quarn_position.h"

#include <algorithm>

#include "util/result_keys.h"

namespace service {

namespace Keys = client::ResultKeys;

/// The protocol calls it cheating to play a card that doesn't fit.
constexpr const char* CardNotAllowed = Keys::RoomCheatingDisabled;

std::string_view QuarnPosition::FindError(int seat, const QuarnMove& move) const {
  switch (move.kind) {
    case QuarnMove::Attack:
      return FindAttackError(seat, move.card);
    case QuarnMove::ThrowIn:
      return FindThrowInError(seat, move.card);
    case QuarnMove::Transfer:
      return FindTransferError(seat, move.card);
    case QuarnMove::Defend:
      return FindDefenceError(seat, move.attackCard, move.card);
    case QuarnMove::Take:
      return FindTakeError(seat);
    default:
      return FindPassError(seat);
  }
}

// Tries each card in each role, and against each slot on the table, and keeps what FindError
// accepts. The seat's Cards must be present, because they are read without a test. An attacker
// with six cards and an empty table gets six Attack moves and nothing else, since the other kinds
// need a card on the table.
std::vector<QuarnMove> QuarnPosition::FindMoves(int seat) const {
  std::vector<QuarnMove> moves;
  auto addIfAllowed = [&](const QuarnMove& move) {
    if (IsAllowed(seat, move)) {
      moves.push_back(move);
    }
  };
  for (int card : *players[seat].Cards) {
    addIfAllowed({QuarnMove::Attack, card});
    addIfAllowed({QuarnMove::ThrowIn, card});
    addIfAllowed({QuarnMove::Transfer, card});
    for (const data::TableSlot& slot : table.Table) {
      addIfAllowed({QuarnMove::Defend, card, slot.Down});
    }
  }
  addIfAllowed({QuarnMove::Take});
  addIfAllowed({QuarnMove::Pass});
  return moves;
}

std::string_view QuarnPosition::FindAttackError(int seat, int card) const {
  if (players[seat].State != State::Attacker) {
    return Keys::PlayerStateIsNotAttacker;
  }
  if (table.HasAnyAttackCard()) {
    return Keys::RoomTableAlreadyContainsAttackCard;
  }
  return Holds(seat, card) ? "" : Keys::AttackCardDoesNotExist;
}

std::string_view QuarnPosition::FindDefenceError(int seat, int attackCard, int card) const {
  if (players[seat].State != State::Defender) {
    return Keys::PlayerStateIsNotDefender;
  }
  if (!Holds(seat, card)) {
    return Keys::DefenceCardDoesNotExist;
  }
  // The attack card itself identifies the slot, not its index, so the request doesn't depend on
  // the order of the slots.
  auto slot = std::ranges::find(table.Table, attackCard, &data::TableSlot::Down);
  if (slot == table.Table.end()) {
    return Keys::AttackCardDoesNotExist;
  }
  if (slot->Up) {
    return Keys::RoomTableAlreadyHasDefenceCardAtIndex;
  }
  bool canBeat = CanBeat(data::AsCard(card), slot->DownCard(), Trump());
  return canBeat ? "" : CardNotAllowed;
}

std::string_view QuarnPosition::FindThrowInError(int seat, int card) const {
  if (players[seat].State != State::Attacker) {
    return Keys::PlayerStateIsNotAttacker;
  }
  if (!table.HasAnyAttackCard()) {
    return Keys::RoomTableHasNoAnyAttackCard;
  }
  if (!Holds(seat, card)) {
    return Keys::AttackCardDoesNotExist;
  }
  if (!table.HasAttackSlots()) {
    return Keys::RoomTableHasNoMoreAttackSlots;
  }
  // Cards that are already beaten don't count here. A defender with two cards and two unbeaten
  // attacks can't get a third, because 2 < 2 is false.
  if (!HasDefenderSpareCard()) {
    return Keys::AttackDefenderHasNoMoreCards;
  }
  return HasValueOnTable(card) ? "" : CardNotAllowed;
}

std::string_view QuarnPosition::FindTransferError(int seat, int card) const {
  if (settings.Mode != data::QuarnGameMode::Transferring) {
    return Keys::RoomTransferringDisabled;
  }
  if (players[seat].State != State::Defender) {
    return Keys::PlayerStateIsNotDefender;
  }
  if (!table.HasAnyAttackCard()) {
    return Keys::TransferNoAttackCardOnTable;
  }
  // The two counts are equal only while no slot has an upper card. Beating a single card therefore
  // rules out a transfer for the rest of the attack.
  bool isAnyCardBeaten = CountUnbeaten() < std::ssize(table.Table);
  if (isAnyCardBeaten) {
    return Keys::TransferDefenderAlreadyDefending;
  }
  if (!Holds(seat, card)) {
    return Keys::AttackCardDoesNotExist;
  }
  if (!HasValueOnTable(card)) {
    return Keys::TransferWrongCardValue;
  }
  int nextSeat = NextSeat(seat);
  // The transferred card joins those on the table, so with two cards there the next player needs
  // at least three. NextSeat returns the seat itself if nobody else is left, and then there is
  // nobody to transfer to.
  int cardsToBeat = static_cast<int>(table.Table.size()) + 1;
  bool canNextPlayerDefend = nextSeat != seat && players[nextSeat].CardsCount >= cardsToBeat;
  return canNextPlayerDefend ? "" : Keys::TransferNextPlayerDoesntHaveEnoughCards;
}

std::string_view QuarnPosition::FindTakeError(int seat) const {
  if (players[seat].State != State::Defender) {
    return Keys::PlayerStateIsNotDefender;
  }
  if (!table.HasAnyAttackCard()) {
    return Keys::RoomTableHasNoAnyAttackCard;
  }
  return table.IsBeaten() ? Keys::TakeTableAlreadyBeaten : "";
}

std::string_view QuarnPosition::FindPassError(int seat) const {
  if (players[seat].State != State::Attacker) {
    return Keys::PlayerStateIsNotAttacker;
  }
  if (!table.HasAnyAttackCard()) {
    return Keys::RoomTableHasNoAnyAttackCard;
  }
  // While a card is still open and the defender hasn't given up, an attacker can't pass; he can
  // only throw in or wait.
  return table.IsBeaten() || IsTaking() ? "" : Keys::PassTableIsNotBeatenAndDefenderIsNotTaker;
}

// Wraps around the table: with four seats, seat 3 is followed by seat 0. The loop also stops at
// the starting seat, so it ends even if everybody else is out.
int QuarnPosition::NextSeat(int seat) const {
  int count = static_cast<int>(players.size());
  int nextSeat = (seat + 1) % count;
  while (nextSeat != seat && IsOut(nextSeat)) {
    nextSeat = (nextSeat + 1) % count;
  }
  return nextSeat;
}

// Covers the neighbours on both sides, skipping players who are out. With two players left, both
// tests hold for the defender's opponent.
bool QuarnPosition::IsNextToDefender(int seat) const {
  return NextSeat(seat) == defender || NextSeat(defender) == seat;
}

int QuarnPosition::CountUnbeaten() const {
  return static_cast<int>(std::ranges::count_if(table.Table, [](const data::TableSlot& slot) { return !slot.Up; }));
}

bool QuarnPosition::IsDecided() const {
  auto isPlaying = [](const data::QuarnRoomPlayerGameData& player) { return player.State != State::Finisher; };
  if (std::ranges::count_if(players, isPlaying) > 1) {
    return false;
  }
  // A defender who is taking the cards has another state, so he can't reach a draw. If the last
  // player holds one card against one open attack, the game goes on; with two cards against one,
  // it is decided.
  bool mustDefend = players[defender].State == State::Defender && CountUnbeaten() > 0;
  bool needsAllCards = players[defender].CardsCount == CountUnbeaten();
  bool canEndInDraw = mustDefend && needsAllCards;
  return !canEndInDraw;
}

// A hand that isn't known counts as not holding the card.
bool QuarnPosition::Holds(int seat, int card) const {
  const std::optional<std::vector<int>>& cards = players[seat].Cards;
  return cards && std::ranges::find(*cards, card) != cards->end();
}

// Suits don't matter. If a seven was beaten with a ten, both sevens and tens fit.
bool QuarnPosition::HasValueOnTable(int card) const {
  data::CardValue value = data::AsCard(card).Value;
  return std::ranges::any_of(table.Table, [value](const data::TableSlot& slot) {
    return slot.DownCard().Value == value || (slot.Up && slot.UpCard()->Value == value);
  });
}

}  // namespace service
