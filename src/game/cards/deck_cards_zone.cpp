#include "deck_cards_zone.h"

#include "game_card.h"
#include "quarn_presets_service.h"

namespace client {

void DeckCardsZone::Fill(const std::vector<GameCard*>& cards, std::optional<data::Card> trump) {
  for (GameCard* card : cards) {
    card->MoveCard(*this, {.immediate = true});
  }
  for (GameCard* card : cards) {
    PlaceCard(*card);  // its index has changed since MoveCard
    card->Settle();
  }
  _trump = trump;
  const CardSuitPreset* suit = trump ? _presets->CardsVisualPresets().GetSuitPreset(trump->Suit) : nullptr;
  _suitPlate->SetActive(suit != nullptr);
  if (suit) {
    _suitPicture->SetPicture(_presets->CardFaces().FindPicture(suit->Sprite));
    _suitPicture->SetTint(suit->Color);
  }
  ShowOutermostCards();
  OnDisplayedCardCountChanged();
}

void DeckCardsZone::AddCard(GameCard& card, float delay) {
  CardsZone::AddCard(card, delay);
  ShowOutermostCards();
}

void DeckCardsZone::RemoveCard(GameCard& card) {
  CardsZone::RemoveCard(card);
  card.SetActive(true);
  ShowOutermostCards();
}

/// The trump card lies crosswise below the other cards. It is the only card in the deck whose value is known.
void DeckCardsZone::PlaceCard(GameCard& card) {
  if (card.Card()) {
    card.Reparent(GetNode(), {*_trumpPosition, Rotation::Around({0, 0, 1}, 90)});
  } else {
    auto index = static_cast<float>(std::ranges::find(_cards, &card) - _cards.begin());
    card.Reparent(GetNode(), {{0, 0, _cardThickness * (index + 1)}, Rotation::Around({0, 1, 0}, 180)});
  }
}

/// Hides most of the inner cards, because a few are enough to show the edge of the pile.
void DeckCardsZone::ShowOutermostCards() const {
  constexpr int InnerCardInterval = 5;
  for (int i = 0; i < CardsCount(); ++i) {
    _cards[i]->SetActive(_trump && (i < 2 || i % InnerCardInterval == 0 || i >= CardsCount() - 2));
  }
}

void DeckCardsZone::OnDisplayedCardCountChanged() { _counter->UpdateCardsCount(_trump ? DisplayedCardCount() : 0); }

}  // namespace client
