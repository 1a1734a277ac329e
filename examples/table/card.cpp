/*
 * Writes a face onto a card and keeps the card above its neighbours while its distance is large.
 */
#include "card.h"

namespace table {

void Card::Show(const Face& face) {
  _face = face;
  static constexpr const char* suits[] = {"♣", "♠", "♥", "♦"};
  static constexpr const char* figures[] = {"J", "Q", "K", "A"};
  // Ranks up to 10 are shown as numbers. The letters start at 11, so 14 gives figures[3], the ace.
  _rank->SetText(face.rank > 10 ? figures[face.rank - 11] : std::to_string(face.rank));
  for (const Child<Text>& text : {_suit, _emblem}) {
    text->SetText(suits[face.suit]);
  }
  for (const Child<Text>& text : {_rank, _suit, _emblem}) {
    text->SetColour(face.suit < Face::Hearts ? _black : _red);
  }
}

void Card::OnLateUpdate() {
  constexpr float close = 70;
  constexpr int above = 60;
  SetOrder(_place + (Distance() > close ? above : 0));
}

}  // namespace table
