#pragma once

#include "cards_counter.h"
#include "cards_zone.h"
#include "engine/scene/motion.h"
#include "game/table/node_anchor.h"

namespace client {

/// A player's hand. By default, a small fan of face-down cards at their seat.
class PlayerCardsZone : public CardsZone {
 public:
  CardsZoneType ZoneType() const override { return CardsZoneType::PlayerHand; }

  /// The player in this seat, if any.
  const std::optional<std::int64_t>& PlayerId() const { return _playerId; }
  void SetPlayerId(std::optional<std::int64_t> playerId) { _playerId = playerId; }

  /// Places the hand at a seat, and shows the number of cards in `counter`.
  void SetSeat(Node& seat, CardsCounter& counter);

  /// Moves the hand if the layout has moved its seat.
  void UpdatePosition();

  GameCard* GetFirstCard() const { return _cards.empty() ? nullptr : _cards.front(); }

  /// Calls `visit` for each card from left to right, with its pose in the hand. For a card that is being dragged, this
  /// is the pose to which it would return.
  void ForEachCardPose(const std::function<void(GameCard& card, const Pose& pose)>& visit) const;

  void AddCard(GameCard& card, float delay) override;
  void RemoveCard(GameCard& card) override;
  void PlaceCard(GameCard& card) override;

 protected:
  /// Returns the cards from left to right.
  virtual std::vector<GameCard*> CardsInOrder() const { return _cards; }
  virtual Pose GetCardPose(const GameCard& card, int index, int count) const;

  /// Moves all cards to their places, except for a card that is being dragged.
  void Arrange();

  /// Moves the hand to a point on the stage.
  virtual void MoveTo(Point stagePoint);

  void UpdateCounter() override;

  NodeAnchor _anchor;

 private:
  void MakeRoomAfter(float delay);

  Setting<float> _scale{"cardScale", 0.3f};
  std::optional<std::int64_t> _playerId;
  WeakRef<CardsCounter> _counter;
  std::vector<const GameCard*> _incomingCards;  // for which the other cards have not made room yet
  Motion _arrangeDelay;
};

}  // namespace client
