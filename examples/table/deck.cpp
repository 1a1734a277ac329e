/*
 * Deals cards from the back of a shuffled pack, while the front one stays the trump, and keeps the
 * body as thick as the cards that are left.
 */
#include "deck.h"

#include <random>

namespace table {

Deck::Deck() {
  Refill();
  ShowHeight();
}

void Deck::Refill() {
  for (int rank = 6; rank <= 14; ++rank) {
    for (Face::Suit suit : {Face::Clubs, Face::Spades, Face::Hearts, Face::Diamonds}) {
      _pack.push_back({suit, rank});
    }
  }
  static std::mt19937 random(5);
  std::ranges::shuffle(_pack, random);
}

Card& Deck::Take() {
  auto& card = Make<Card>(GetNode());
  card.Show(_pack.back());
  card.SetPose({{}, FaceDown});
  _pack.pop_back();
  // Refilling at once means that the pack is never empty between calls, which Take and Trump rely
  // on.
  if (_pack.empty()) {
    Refill();
  }
  ShowHeight();
  return card;
}

void Deck::ShowHeight() {
  constexpr float card = 1.6f;
  float height = card * static_cast<float>(_pack.size());
  SetThickness(height);
  Pose pose = GetPose();
  pose.position.z = height;
  SetPose(pose);
  _left->SetText(std::to_string(_pack.size()));
}

}  // namespace table
