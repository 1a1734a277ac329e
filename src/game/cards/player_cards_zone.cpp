#include "player_cards_zone.h"

#include "cards_fan.h"
#include "game_card.h"

namespace client {

void PlayerCardsZone::SetSeat(Node& seat, CardsCounter& counter) {
  _anchor = NodeAnchor(seat);
  _counter = &counter;
  OnDisplayedCardCountChanged();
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

void PlayerCardsZone::OnDisplayedCardCountChanged() {
  if (_counter) {
    _counter->UpdateCardsCount(DisplayedCardCount());
  }
}

void PlayerCardsZone::AddCard(GameCard& card, float delay) {
  if (delay > 0) {
    _incomingCards.push_back(&card);
    _arrangeDelay.Kill();
    _arrangeDelay = Play();
    _arrangeDelay.Wait(delay).Then([this] {
      _incomingCards.clear();
      Arrange();
    });
  }
  CardsZone::AddCard(card, delay);
  Arrange();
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

/// Incoming cards get their final poses immediately. Until the other cards make room, they are placed as if there were
/// no incoming cards.
void PlayerCardsZone::ForEachCardPose(const std::function<void(GameCard& card, const Pose& pose)>& visit) const {
  int index = 0;
  int presentIndex = 0;
  int presentCount = CardsCount() - static_cast<int>(_incomingCards.size());
  for (GameCard* card : CardsInOrder()) {
    bool isIncoming = std::ranges::find(_incomingCards, card) != _incomingCards.end();
    visit(*card,
          isIncoming ? GetCardPose(*card, index, CardsCount()) : GetCardPose(*card, presentIndex++, presentCount));
    ++index;
  }
}

/// Shows at most six cards, because nobody could count more. A single card is placed off-centre, because the player's
/// avatar would cover it in the middle.
Pose PlayerCardsZone::GetCardPose(const GameCard& /*card*/, int index, int count) const {
  constexpr int MinPlaces = 2;
  constexpr int MaxPlaces = 6;
  constexpr FanShape Shape{.radius = 1100, .angleStep = 27, .maxSpreadAngle = 27};  // two cards are as wide as six
  int placeCount = std::clamp(count, MinPlaces, MaxPlaces);
  Pose pose = CardsFan(Shape, placeCount).GetCardPose(count == 1 ? 1 : std::min(index, MaxPlaces - 1));
  pose.rotation = pose.rotation * Rotation::Around({0, 1, 0}, 180);
  return pose;
}

}  // namespace client
