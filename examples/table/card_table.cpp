/*
 * Moves cards between the deck, the hand, the middle and places on the stage. A press takes a card
 * only if the hand has it and the grip is free; the hand keeps it as lent during the drag, and the
 * release either returns it or removes it and passes it to the trick.
 */
#include "card_table.h"

namespace table {

Card& CardTable::TakeFromDeck() {
  Card& card = _deck->Take();
  _trump->Show(_deck->Trump());
  return card;
}

Card& CardTable::TakeFrom(Point place, const Face& face) {
  auto& card = Make<Card>(GetNode());
  card.Show(face);
  card.SetPose(Away(place));
  return card;
}

void CardTable::Give(Card& card, Point place) {
  card.Join(*this, Away(place));
  // The card is destroyed only after the fade, which still needs it.
  Play(Fade(card, 0, 0.6f, Ease::InCubic)).Then([&card] { card.Destroy(); });
}

Pose CardTable::Away(Point place) const {
  Point point = Touch(place);
  return {{point.x, point.y, 0}, FaceDown, 0.4f};
}

void CardTable::OnPress(const Pointer& pointer) {
  Card* card = _grip.IsFree() ? FindAt<Card>(pointer.position) : nullptr;
  if (card && _hand->Has(*card)) {
    _hand->Lend(*card, true);
    _grip.Take(*card, *_air, pointer);
    card->SetPlace(0);
  }
}

void CardTable::OnDrag(const Pointer& pointer) {
  if (auto* card = static_cast<Card*>(_grip.Held(pointer))) {
    _grip.Follow(pointer);
    _hand->Lend(*card, IsOverHand(_air->ToSpace()(card->Goal().position)));
  }
}

/// A card that is let go flies on. What counts is where that takes it.
void CardTable::OnRelease(const Pointer& pointer) {
  constexpr float flight = 0.12f;
  auto* card = static_cast<Card*>(_grip.Held(pointer));
  if (!card) {
    return;
  }
  _grip.Open();
  Vector end = card->Ahead(flight);
  // A card let go at a height of 300 still returns to the hand if its flight would take it to 350,
  // beyond the edge at 330.
  if (IsOverHand(end)) {
    _hand->Take(*card);
  } else {
    _hand->Remove(*card);
    _trick->Take(*card, end);
  }
}

bool CardTable::IsOverHand(Vector place) {
  constexpr float edge = 330;
  return place.y > edge;
}

}  // namespace table
