#include "player_cards_zone.h"

#include "cards_fan.h"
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
  if (delay > 0) {
    _awaited.push_back(&card);
    _makingRoom.Kill();
    _makingRoom = Play();
    _makingRoom.Wait(delay).Then([this] {
      _awaited.clear();
      Arrange();
    });
  }
  CardsZone::AddCard(card, delay);
  Arrange();
}

void PlayerCardsZone::RemoveCard(GameCard& card) {
  std::erase(_awaited, &card);
  CardsZone::RemoveCard(card);
  Arrange();
}

void PlayerCardsZone::PlaceCard(GameCard& card) {
  ForEachPlace([&](GameCard& each, const Pose& place) {
    if (&each == &card) {
      card.Join(GetNode(), place);
    }
  });
}

void PlayerCardsZone::Arrange() {
  ForEachPlace([this](GameCard& card, const Pose& place) {
    bool isHeld = card.GetNode().Parent() != &GetNode();
    if (!isHeld) {
      card.SetGoal(place);
    }
  });
}

/// Those that are awaited fly to where they will lie when there is room. Until then the others lie as if they were
/// alone.
void PlayerCardsZone::ForEachPlace(const std::function<void(GameCard& card, const Pose& place)>& visit) const {
  int index = 0;
  int indexOfPresent = 0;
  int present = CardsCount() - static_cast<int>(_awaited.size());
  for (GameCard* card : CardsInOrder()) {
    bool isAwaited = std::ranges::find(_awaited, card) != _awaited.end();
    visit(*card, isAwaited ? PlaceOf(*card, index, CardsCount()) : PlaceOf(*card, indexOfPresent++, present));
    ++index;
  }
}

/// Beyond the sixth card nobody would see how many there are. The last one is not in the middle, where the player's
/// face would hide it.
Pose PlayerCardsZone::PlaceOf(const GameCard& /*card*/, int index, int count) const {
  constexpr int Least = 2;
  constexpr int Most = 6;
  constexpr FanShape Shape{.radius = 1100, .angleStep = 27, .maxSpreadAngle = 27};  // as wide with two as with six
  int places = std::clamp(count, Least, Most);
  Pose place = CardsFan(Shape, places).Place(count == 1 ? 1 : std::min(index, Most - 1));
  place.rotation = place.rotation * Rotation::Around({0, 1, 0}, 180);
  return place;
}

}  // namespace client
