#include "player_cards_zone.h"

#include "card_fan.h"
#include "game_card.h"

namespace client {

void PlayerCardsZone::SetSeat(Node& seat, CardsCounter& counter) {
  _anchor = NodeAnchor(seat);
  _counter = &counter;
  UpdateCounter();
}

void PlayerCardsZone::UpdatePosition() {
  if (_anchor.HasMovedSinceLastCall(GetStage())) {
    MoveTo(_anchor.Position());
  }
}

void PlayerCardsZone::MoveTo(Point stagePoint) {
  Point position = GetSpace().PointOnPlane(stagePoint);
  SetPose({{position.x, position.y, 0}, {}, _scale});
}

void PlayerCardsZone::UpdateCounter() {
  if (_counter) {
    _counter->UpdateCardsCount(DisplayedCardCount());
  }
}

void PlayerCardsZone::AddCard(GameCard& card, float delay) {
  if (delay > 0) {
    _incomingCards.push_back(&card);
    MakeRoomAfter(delay);
  }
  CardsZone::AddCard(card, delay);
  Arrange();
}

/// If a delay is already running, replaces it, so that the hand makes room for all incoming cards at once.
void PlayerCardsZone::MakeRoomAfter(float delay) {
  _arrangeDelay.Kill();
  _arrangeDelay = Play();
  _arrangeDelay.Wait(delay).Then([this] {
    _incomingCards.clear();
    Arrange();
  });
}

void PlayerCardsZone::RemoveCard(GameCard& card) {
  std::erase(_incomingCards, &card);
  CardsZone::RemoveCard(card);
  Arrange();
}

void PlayerCardsZone::PlaceCard(GameCard& card) {
  ForEachCardPose([&](GameCard& candidate, const Pose& pose) {
    if (&candidate == &card) {
      card.Reparent(GetNode(), pose);
    }
  });
}

void PlayerCardsZone::Arrange() {
  ForEachCardPose([this](GameCard& card, const Pose& pose) {
    bool isDragged = card.GetNode().Parent() != &GetNode();
    if (!isDragged) {
      card.SetTargetPose(pose);
    }
  });
}

/// Incoming cards get their final poses immediately. The other cards ignore them at first, and make room after a delay.
void PlayerCardsZone::ForEachCardPose(const std::function<void(GameCard& card, const Pose& pose)>& visit) const {
  int index = 0;
  int indexWithoutIncoming = 0;
  int countWithoutIncoming = CardsCount() - static_cast<int>(_incomingCards.size());
  for (GameCard* card : CardsInOrder()) {
    bool isIncoming = std::ranges::find(_incomingCards, card) != _incomingCards.end();
    if (isIncoming) {
      visit(*card, GetCardPose(*card, index, CardsCount()));
    } else {
      visit(*card, GetCardPose(*card, indexWithoutIncoming, countWithoutIncoming));
      ++indexWithoutIncoming;
    }
    ++index;
  }
}

/// The fan has at most six places, because nobody could count more cards at a glance. Extra cards share the last one.
Pose PlayerCardsZone::GetCardPose(const GameCard& /*card*/, int index, int count) const {
  constexpr int MinPlaces = 2;
  constexpr int MaxPlaces = 6;
  constexpr int PlaceOfSingleCard = 1;  // off-centre, because the player's avatar covers the middle
  constexpr float FixedSpread = 27;     // for any number of cards
  constexpr FanShape Shape{.radius = 1100, .angleStep = FixedSpread, .maxSpreadAngle = FixedSpread};
  CardFan fan(Shape, std::clamp(count, MinPlaces, MaxPlaces));
  int place = count == 1 ? PlaceOfSingleCard : std::min(index, MaxPlaces - 1);
  Pose pose = fan.GetCardPose(place);
  pose.rotation = pose.rotation * FaceDown();
  return pose;
}

}  // namespace client
