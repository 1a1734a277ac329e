#pragma once

#include "cards_counter.h"
#include "cards_zone.h"
#include "engine/scene/motion.h"
#include "game/table/interface_place.h"

namespace client {

/// The hand of a player whose cards nobody else sees: a small fan beside his seat.
class PlayerCardsZone : public CardsZone {
 public:
  CardsZoneType ZoneType() const override { return CardsZoneType::PlayerHand; }

  /// Who sits there, if anybody does.
  const std::optional<std::int64_t>& PlayerId() const { return _playerId; }
  void SetPlayerId(std::optional<std::int64_t> playerId) { _playerId = playerId; }

  /// Keeps to this node of the interface from now on, and tells the number of cards there.
  void SetSeat(Node& seat, CardsCounter& counter);

  /// Follows its place in the interface.
  void KeepPlace();

  GameCard* GetFirstCard() const { return _cards.empty() ? nullptr : _cards.front(); }

  /// Tells where each card belongs, also one that a finger holds. From the left to the right.
  void ForEachPlace(const std::function<void(GameCard& card, const Pose& place)>& visit) const;

  void AddCard(GameCard& card, float delay) override;
  void RemoveCard(GameCard& card) override;
  void PlaceCard(GameCard& card) override;

 protected:
  /// From the left to the right.
  virtual std::vector<GameCard*> CardsInOrder() const { return _cards; }
  virtual Pose PlaceOf(const GameCard& card, int index, int count) const;

  /// Lets cards glide to where they belong now, but for one that a finger holds.
  void Arrange();

  /// Lies down at a place on the stage.
  virtual void LayAt(Point place);

  void OnApparentCardCountChanged() override;

  InterfacePlace _place;

 private:
  Setting<float> _scale{"scaleOfCards", 0.3f};
  std::optional<std::int64_t> _playerId;
  Ref<CardsCounter> _counter;
  std::vector<const GameCard*> _awaited;  // for these there is no room yet
  Motion _makingRoom;
};

}  // namespace client
