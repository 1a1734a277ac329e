#include "deck_cards_zone.h"

#include "game_card.h"
#include "quarn_presets_service.h"

namespace client {

void DeckCardsZone::Fill(const std::vector<GameCard*>& cards, std::optional<data::Card> trump) {
  for (GameCard* card : cards) {
    card->MoveCard(*this, {.immediate = true});
  }
  for (GameCard* card : cards) {
    PlaceCard(*card);  // its number was another one while others were there
    card->Settle();
  }
  _trump = trump;
  const CardSuitPreset* suit = trump ? _presets->CardsVisualPresets().GetSuitPreset(trump->Suit) : nullptr;
  _suitPlate->SetActive(suit != nullptr);
  if (suit) {
    _suit->SetPicture(_presets->CardFaces().Find(suit->Sprite));
    _suit->SetTint(suit->Color);
  }
  ShowOutermostCards();
  OnApparentCardCountChanged();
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

/// The trump card lies across the others, below them, and comes first. It is the only one that is known here.
void DeckCardsZone::PlaceCard(GameCard& card) {
  if (card.Card()) {
    card.Join(GetNode(), {*_trumpAt, Rotation::Around({0, 0, 1}, 90)});
  } else {
    auto index = static_cast<float>(std::ranges::find(_cards, &card) - _cards.begin());
    card.Join(GetNode(), {{0, 0, _cardThickness * (index + 1)}, Rotation::Around({0, 1, 0}, 180)});
  }
}

/// Of those between the lowest and the uppermost ones, a few are enough for the edge of the pile.
void DeckCardsZone::ShowOutermostCards() const {
  constexpr int Inner = 5;
  for (int i = 0; i < CardsCount(); ++i) {
    _cards[i]->SetActive(_trump && (i < 2 || i % Inner == 0 || i >= CardsCount() - 2));
  }
}

void DeckCardsZone::OnApparentCardCountChanged() { _counter->UpdateCardsCount(_trump ? ApparentCardCount() : 0); }

}  // namespace client
