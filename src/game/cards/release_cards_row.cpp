/*
 * Fills a row with the previews of one suit, choosing the lowest value and the spacing by the size
 * of the deck.
 */
#include "release_cards_row.h"

namespace client {

namespace {

struct Spacing {
  float cardSpacing;
  Margins padding;
};

// Every supported deck size needs an entry, because SetCards looks it up with at(), which throws
// for other sizes.
const std::map<int, Spacing> SpacingByDeckSize = {
    {24, {80, {40, 30, 40, 30}}}, {36, {30, {30, 30, 30, 30}}}, {52, {20, {30, 25, 30, 25}}}};

constexpr int HighestValue = static_cast<int>(data::CardValue::Ace);

int GetLowestValue(int deckSize) {
  constexpr int SuitCount = 4;
  int cardsPerSuit = deckSize / SuitCount;
  // With 36 cards, each suit has 36 / 4 = 9 values, so the lowest is 8 below the ace.
  return HighestValue - cardsPerSuit + 1;
}

}  // namespace

void ReleaseCardsRow::SetCards(data::CardSuit suit, int deckSize) {
  const Spacing& spacing = SpacingByDeckSize.at(deckSize);
  _cards->SetSpacing(spacing.cardSpacing);
  _cards->SetPadding(spacing.padding);
  // Removes the previews of an earlier call, so that calling this again doesn't duplicate the
  // cards.
  _cards->GetNode().DestroyChildren();
  for (int value = GetLowestValue(deckSize); value <= HighestValue; ++value) {
    auto& preview = Make<ReleaseCardPreview>(*_cards);
    preview.SetCard({suit, data::CardValue(value)});
    preview.SetAlpha(0);  // until ReleaseCardsPopup::UpdateGrid knows which cards to show
  }
}

void ReleaseCardsRow::ForEachCard(const std::function<void(ReleaseCardPreview& card)>& visit) const {
  _cards->GetNode().ForEachInTree<ReleaseCardPreview>(visit);
}

}  // namespace client
