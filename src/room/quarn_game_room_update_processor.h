#pragma once

#include "game_room_update_processor.h"

namespace client {

/// A card that has gone from the stock to a player.
struct DealtCard {
  std::int64_t playerId = 0;
  std::optional<int> card;  // its code; others' cards are hidden

  bool operator==(const DealtCard&) const = default;
};

/// Who has got the card that was the so many-th to leave the stock, and which it is. None if nobody has.
std::optional<DealtCard> FindDealtCard(const data::RoomUpdateDataOf<data::QuarnGame>& data, int ordinal);

/// Hears how the cards go, one move after the other.
class IQuarnCardsActionsHandler {
 public:
  virtual ~IQuarnCardsActionsHandler() = default;

  /// A player lays a card: on `downCard` if there is one, else beside the others.
  virtual void OnCardMove(data::Card card, std::optional<data::Card> downCard, std::int64_t playerId) = 0;

  /// The cards on the table leave the game. Then those in `cardsToDeal` are dealt, in this order.
  virtual void OnCardsRelease(const std::vector<DealtCard>& cardsToDeal) = 0;

  /// A player takes the cards on the table. With those that he is dealt his hand grows by `cardsToTakeCount`.
  virtual void OnPlayerTake(const std::vector<DealtCard>& cardsToDeal, int cardsToTakeCount, std::int64_t takerId) = 0;

  // These hold a step back.
  virtual bool CardsReleaseStartAllowed() { return true; }
  virtual bool PlayerTakeStartAllowed() { return true; }
};

/// Holds the moves that the player has made himself against what the server says of them.
class IQuarnStateCheckActionsHandler {
 public:
  virtual ~IQuarnStateCheckActionsHandler() = default;

  /// `selfCards` are the codes of the cards in the player's hand.
  virtual void OnValidateTableSlots(const std::vector<data::TableSlot>& table, const std::vector<int>& selfCards) = 0;
};

/// Finds what has happened in the card game.
class QuarnGameRoomUpdateProcessor final : public GameRoomUpdateProcessor<data::QuarnGame> {
 public:
  using Update = RoomUpdate<data::QuarnGame>;

  ActionHandlersContainer<IQuarnStateCheckActionsHandler> StateCheckActionsHandlers;
  ActionHandlersContainer<IQuarnCardsActionsHandler> CardsActionsHandlers;

  void FindRoomUpdateStateDifference(const Update& newData, const Update& oldData) override;

 private:
  using ICards = IQuarnCardsActionsHandler;

  void FindDifference(const Update& newData, const Update& oldData);

  /// Tells whether there is one: of the game or, in a tournament, for this player.
  bool FindEndOfGame(const Update& newData, const Update& oldData);

  void FindGameplayDifference(const Update& newData, const Update& oldData);
  void FindEndOfBout(const Update& newData, const Update& oldData);
  void ResetTable(const Update& newData);
  void EnqueueGameOver(const Update& newData);
};

}  // namespace client
