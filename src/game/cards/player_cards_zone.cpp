#include "player_cards_zone.h"

#include "game_card.h"

namespace client {

void PlayerCardsZone::SetSeat(Node& seat, CardsCounter& counter) {
  _place = InterfacePlace(seat);
  _counter = &counter;
  OnApparentCardCountChanged();
}

void PlayerCardsZone::KeepPlace() {
  if (_place.HasMoved(GetStage())) {
    LayAt(_place.Place());
  }
}

void PlayerCardsZone::LayAt(Point place) {
  Point at = GetSpace().Touch(place);
  SetPose({{at.x, at.y, 0}, {}, _scale});
}

void PlayerCardsZone::OnApparentCardCountChanged() {
  if (_counter) {
    _counter->UpdateCardsCount(ApparentCardCount());
  }
}

void PlayerCardsZone::AddCard(GameCard& card, float delay) {
  CardsZone::AddCard(card, delay);
  ArrangeAfter(delay);
}

void PlayerCardsZone::RemoveCard(GameCard& card, float delay) {
  CardsZone::RemoveCard(card, delay);
  ArrangeAfter(delay);
}

void PlayerCardsZone::PlaceCard(GameCard& card) {
  std::vector<GameCard*> cards = CardsInOrder();
  card.Join(GetNode(), PlaceOf(card, static_cast<int>(std::ranges::find(cards, &card) - cards.begin())));
}

/// Those that are about to come fly to where they will lie then.
void PlayerCardsZone::ArrangeAfter(float delay) {
  _arrangement.Kill();
  if (delay > 0) {
    Arrange([](const GameCard& card) { return card.IsFlying(); });
    _arrangement = Play();
    _arrangement.Wait(delay).Then([this] { Arrange(); });
  } else {
    Arrange();
  }
}

void PlayerCardsZone::Arrange(const std::function<bool(const GameCard&)>& concerns) {
  int index = 0;
  for (GameCard* card : CardsInOrder()) {
    bool isHeld = card->GetNode().Parent() != &GetNode();
    if (!isHeld && concerns(*card)) {
      card->SetGoal(PlaceOf(*card, index));
    }
    ++index;
  }
}

/// Beyond the sixth card nobody would see how many there are.
Pose PlayerCardsZone::PlaceOf(const GameCard& /*card*/, int index) const {
  constexpr int most = 6;
  Pose place = CardsFan(_fan, std::min(CardsCount(), most)).Place(std::min(index, most - 1));
  place.rotation = place.rotation * Rotation::Around({0, 1, 0}, 180);
  return place;
}

}  // namespace client
