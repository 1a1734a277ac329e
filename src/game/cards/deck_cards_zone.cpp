#include "deck_cards_zone.h"

#include "game_card.h"
#include "quarn_presets_service.h"

namespace client {

void DeckCardsZone::Fill(const std::vector<GameCard*>& cards, std::optional<data::Card> trump) {
  for (GameCard* card : cards) {
    card->MoveCard(*this, {.immediate = true});
  }
  RestackCards();  // closes the gaps left by cards that have moved from the bottom of the deck to its top
  _trump = trump;
  ShowTrumpSuit();
  HideInnerCards();
  UpdateCounter();  // the counter also depends on the trump
}

void DeckCardsZone::RestackCards() {
  for (GameCard* card : _cards) {
    PlaceCard(*card);
    card->Settle();
  }
}

void DeckCardsZone::ShowTrumpSuit() {
  const CardSuitPreset* suit = _trump ? _presets->CardsVisualPresets().GetSuitPreset(_trump->Suit) : nullptr;
  _suitPlate->SetActive(suit != nullptr);
  if (suit) {
    _suitPicture->SetPicture(_presets->CardFaces().FindPicture(suit->Sprite));
    _suitPicture->SetTint(suit->Color);
  }
}

void DeckCardsZone::AddCard(GameCard& card, float delay) {
  CardsZone::AddCard(card, delay);
  HideInnerCards();
}

void DeckCardsZone::RemoveCard(GameCard& card) {
  CardsZone::RemoveCard(card);
  card.SetActive(true);
  HideInnerCards();
}

/// The trump card lies crosswise below the other cards.
void DeckCardsZone::PlaceCard(GameCard& card) {
  bool isTrumpCard = card.Card().has_value();  // the values of all other cards in the deck are unknown
  if (isTrumpCard) {
    card.Reparent(GetNode(), {*_trumpPosition, Rotation::Around({0, 0, 1}, 90)});
  } else {
    auto index = static_cast<float>(std::ranges::find(_cards, &card) - _cards.begin());
    card.Reparent(GetNode(), {{0, 0, _cardThickness * (index + 1)}, FaceDown()});
  }
}

/// Shows only every fifth card inside the deck, because these are enough to make its edge look solid. If the trump is
/// not known yet, hides all cards.
void DeckCardsZone::HideInnerCards() const {
  constexpr int InnerCardInterval = 5;
  for (int i = 0; i < CardsCount(); ++i) {
    bool isOutermost = i < 2 || i >= CardsCount() - 2;
    _cards[i]->SetActive(_trump && (isOutermost || i % InnerCardInterval == 0));
  }
}

void DeckCardsZone::UpdateCounter() { _counter->UpdateCardsCount(_trump ? DisplayedCardCount() : 0); }

}  // namespace client
