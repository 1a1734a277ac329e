#pragma once

#include <compare>
#include <string>

namespace data {

enum class CardSuit { Clubs = 1, Spades = 2, Hearts = 3, Diamonds = 4 };

enum class CardValue {
  Two = 1,
  Three = 2,
  Four = 3,
  Five = 4,
  Six = 5,
  Seven = 6,
  Eight = 7,
  Nine = 8,
  Ten = 9,
  Jack = 10,
  Queen = 11,
  King = 12,
  Ace = 13,
};

/// A playing card. The server sends cards as integers (see AsInt); 0 means no card.
struct Card {
  CardSuit Suit{};
  CardValue Value{};

  auto operator<=>(const Card&) const = default;
};

constexpr Card AsCard(int code) { return {static_cast<CardSuit>(code >> 8 & 255), static_cast<CardValue>(code & 255)}; }

constexpr int AsInt(Card card) {
  return (static_cast<int>(card.Suit) & 255) << 8 | (static_cast<int>(card.Value) & 255);
}

constexpr bool IsValid(Card card) {
  return card.Suit >= CardSuit::Clubs && card.Suit <= CardSuit::Diamonds && card.Value >= CardValue::Two &&
         card.Value <= CardValue::Ace;
}

/// Returns text like "10♥", or "<None>" for no card.
std::string ToText(Card card);

/// Trumps beat all other suits. Within a suit, the higher value wins.
constexpr bool CanBeat(Card card, Card cardToBeat, CardSuit trumpSuit) {
  return card.Suit == cardToBeat.Suit ? card.Value > cardToBeat.Value : card.Suit == trumpSuit;
}

}  // namespace data
