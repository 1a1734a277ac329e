/*
 * Derives views of the table from its slots, which hold an attacking card and perhaps the card
 * that beats it. Nothing is cached, so each call reflects the current Table.
 */
#include "quarn.h"

#include <algorithm>

namespace data {

int QuarnRoomGameData::GetTableCardsCount() const { return static_cast<int>(GetTableCards().size()); }

std::vector<Card> QuarnRoomGameData::GetTableCards() const {
  std::vector<Card> cards;
  for (const TableSlot& slot : Table) {
    cards.push_back(slot.DownCard());
    if (slot.Up) {
      cards.push_back(AsCard(*slot.Up));
    }
  }
  return cards;
}

std::vector<Card> QuarnRoomGameData::GetAttackCards() const {
  std::vector<Card> cards;
  std::ranges::transform(Table, std::back_inserter(cards), &TableSlot::DownCard);
  return cards;
}

std::vector<Card> QuarnRoomGameData::GetDefendCards() const {
  std::vector<Card> cards;
  // Unbeaten slots are skipped, so positions in the result need not match those in Table.
  for (const TableSlot& slot : Table) {
    if (slot.Up) {
      cards.push_back(AsCard(*slot.Up));
    }
  }
  return cards;
}

bool QuarnRoomGameData::HasAttackSlots() const {
  constexpr std::size_t MaxAttacks = 6;
  constexpr std::size_t MaxAttacksBeforeFirstDiscard = 5;
  // With five slots taken, a further attack fits only once ReleaseCount is above 0.
  return Table.size() < (ReleaseCount == 0 ? MaxAttacksBeforeFirstDiscard : MaxAttacks);
}

bool QuarnRoomGameData::IsBeaten() const {
  return std::ranges::all_of(Table, [](const TableSlot& slot) { return slot.Up.has_value(); });
}

}  // namespace data
