#include "release_cards_row.h"

namespace client {

namespace {

/// How much room there is in a row for each size of the deck.
struct Spacing {
  float between;
  float around;  // above and below together
  float aside;
};

const std::map<int, Spacing> Spacings = {{24, {80, 60, 40}}, {36, {30, 60, 30}}, {52, {20, 50, 30}}};

}  // namespace

void ReleaseCardsRow::SetCards(data::CardSuit suit, int deckSize) {
  const Spacing& spacing = Spacings.at(deckSize);
  _cards->SetSpacing(spacing.between);
  _cards->SetPadding({spacing.aside, spacing.around / 2, spacing.aside, spacing.around / 2});
  _cards->GetNode().DestroyChildren();
  for (int value = 14 - deckSize / 4; value <= static_cast<int>(data::CardValue::Ace); ++value) {
    auto& preview = Make<ReleaseCardPreview>(*_cards);
    preview.SetCard({suit, data::CardValue(value)});
    preview.SetAlpha(0);
  }
}

void ReleaseCardsRow::ForEach(const std::function<void(ReleaseCardPreview& card)>& visit) const {
  _cards->GetNode().ForEachBelow<ReleaseCardPreview>(visit);
}

}  // namespace client
