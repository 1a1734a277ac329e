#include "hand_sorting_comparer_helper.h"

#include <tuple>

namespace client {

bool ComesBefore(std::optional<data::Card> card, std::optional<data::Card> other, data::CardSuit trumpSuit,
                 const data::PlayerSortSettings& settings) {
  if (!card || !other) {
    return !card && other;
  }
  bool isTrump = card->Suit == trumpSuit;
  if (settings.TrumpSortingMode != data::TrumpSortingMode::Normal && isTrump != (other->Suit == trumpSuit)) {
    return isTrump == (settings.TrumpSortingMode == data::TrumpSortingMode::Left);
  }
  if (settings.SequenceSortMode == data::SequenceSortMode::Descending) {
    std::swap(card, other);
  }
  return settings.GenericSortMode == data::GenericSortMode::BySuit
             ? std::tie(card->Suit, card->Value) < std::tie(other->Suit, other->Value)
             : std::tie(card->Value, card->Suit) < std::tie(other->Value, other->Suit);
}

}  // namespace client
