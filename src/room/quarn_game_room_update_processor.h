#pragma once

#include "game_room_update_processor.h"

namespace client {

/// A card that a player has drawn from the deck.
struct DealtCard {
  std::int64_t playerId = 0;
  std::optional<int> card;  // the code of the card; empty unless the local player has drawn it

  bool operator==(const DealtCard&) const = default;
};

/// Returns the card at position `ordinal` in dealing order, starting at 0. Returns nullopt if it is not in any player's
/// hand.
std::optional<DealtCard> FindCardInHands(const data::RoomUpdateDataOf<data::QuarnGame>& data, int ordinal);

/// Notified when players play or take cards, one move at a time.
class IQuarnCardsActionsHandler {
 public:
  virtual ~IQuarnCardsActionsHandler() = default;

  /// Called when a player plays a card. If there is a `downCard`, the card beats it.
  virtual void OnCardMove(data::Card card, std::optional<data::Card> downCard, std::int64_t playerId) = 0;

  /// Called when the cards on the table go to the discard pile. Afterwards, `cardsToDeal` are dealt in this order.
  virtual void OnCardsRelease(const std::vector<DealtCard>& cardsToDeal) = 0;

  /// Called when a player takes the cards on the table. `cardsToTakeCount` includes the cards that this player is dealt
  /// afterwards.
  virtual void OnPlayerTake(const std::vector<DealtCard>& cardsToDeal, int cardsToTakeCount, std::int64_t takerId) = 0;

  // Return false from these methods to delay discarding or taking the cards.
  virtual bool CardsReleaseStartAllowed() { return true; }
  virtual bool PlayerTakeStartAllowed() { return true; }
};

/// Compares the local player's unconfirmed moves with the table on the server.
class IQuarnStateCheckActionsHandler {
 public:
  virtual ~IQuarnStateCheckActionsHandler() = default;

  /// `selfCards` contains the codes of the cards in the local player's hand.
  virtual void OnValidateTableSlots(const std::vector<data::TableSlot>& table, const std::vector<int>& selfCards) = 0;
};

/// Derives the events of the card game from room updates.
class QuarnGameRoomUpdateProcessor final : public GameRoomUpdateProcessor<data::QuarnGame> {
 public:
  using Update = RoomUpdate<data::QuarnGame>;

  ActionHandlersContainer<IQuarnStateCheckActionsHandler> StateCheckActionsHandlers;
  ActionHandlersContainer<IQuarnCardsActionsHandler> CardsActionsHandlers;

  void FindRoomUpdateStateDifference(const Update& newData, const Update& oldData) override;

 private:
  using CardHandler = IQuarnCardsActionsHandler;

  void EnqueueChanges(const Update& newData, const Update& oldData);

  /// If the game has just ended, enqueues the game-over and results steps. In a tournament, it can end for the local
  /// player while others are still playing. Returns true if it has ended for everybody.
  bool HandleGameOver(const Update& newData, const Update& oldData);

  void EnqueueGameplayChanges(const Update& newData, const Update& oldData);
  void EnqueueEndOfAttack(const Update& newData, const Update& oldData);
  void EnqueueTableReset(const Update& newData);
  void EnqueueGameOver(const Update& newData);
};

}  // namespace client
