/*
 * Orders two cards by a chain of rules, each deciding only if the earlier ones did not: unknown
 * cards, trumps grouped on one side, then value and suit.
 */
#include "hand_sorting_comparer_helper.h"

#include <tuple>

namespace client {

bool ComesBefore(std::optional<data::Card> card, std::optional<data::Card> other, data::CardSuit trumpSuit,
                 const data::PlayerSortSettings& settings) {
  if (!card || !other) {
    return !card && other;  // unknown cards come first
  }
  bool isTrump = card->Suit == trumpSuit;
  bool isOtherTrump = other->Suit == trumpSuit;
  if (settings.TrumpSortingMode != data::TrumpSortingMode::Normal && isTrump != isOtherTrump) {
    bool areTrumpsFirst = settings.TrumpSortingMode == data::TrumpSortingMode::Left;
    return areTrumpsFirst ? isTrump : isOtherTrump;
  }
  // Swapping the operands reverses the order but keeps it strict, so equal cards still compare
  // false. Done after the trump check, so that trumps stay on their chosen side.
  if (settings.SequenceSortMode == data::SequenceSortMode::Descending) {
    std::swap(card, other);
  }
  if (settings.GenericSortMode == data::GenericSortMode::BySuit) {
    return std::tie(card->Suit, card->Value) < std::tie(other->Suit, other->Value);
  }
  return std::tie(card->Value, card->Suit) < std::tie(other->Value, other->Suit);
}

}  // namespace client
