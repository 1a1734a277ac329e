/*
 * Turns a card into text by looking up its value and suit in two tables.
 */
#include "card.h"

#include <stdexcept>

namespace data {

std::string ToText(Card card) {
  constexpr const char* Suits[] = {"♣", "♠", "♥", "♦"};
  constexpr const char* Values[] = {"2", "3", "4", "5", "6", "7", "8", "9", "10", "J", "Q", "K", "A"};
  // Comes first, because IsValid rejects the empty card too.
  if (card == Card()) {
    return "<None>";
  }
  if (!IsValid(card)) {
    throw std::out_of_range("Unexpected card " + std::to_string(AsInt(card)));
  }
  // Both enums start at 1: Ten is 9, so it reads Values[8].
  return std::string(Values[static_cast<int>(card.Value) - 1]) + Suits[static_cast<int>(card.Suit) - 1];
}

}  // namespace data
