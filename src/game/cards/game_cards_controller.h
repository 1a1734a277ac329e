#pragma once

#include "deck_cards_zone.h"
#include "game/table/node_anchor.h"
#include "game_card_sorter.h"
#include "release_cards_zone.h"
#include "room/quarn_game_room_update_processor.h"
#include "self_player_cards_zone.h"
#include "table_cards_zone.h"

namespace client {

class AnalService;
class GameSpecificPresetsService;
class ProcessingGameActionsQueue;
class SoundsAndVibrations;

/// The table of the card game. Animates the steps of a game. Each step has to wait until the last card of the previous
/// step has started to move.
class GameCardsController : public Space,
                            public IQuarnCardsActionsHandler,
                            public IQuarnStateCheckActionsHandler,
                            public IRoomStateActionsHandler<data::QuarnGame> {
 public:
  using Update = RoomUpdate<data::QuarnGame>;

  /// Sets the design of the card backs, starting with the next deal. `styleId` is the ID of a table preset.
  void SetCardStyle(std::string styleId) { _styleId = std::move(styleId); }

  /// Returns the hand of a player. Logs an error and returns null if the player is not at this table.
  PlayerCardsZone* GetPlayerCardsZone(std::int64_t playerId) const;

  /// The opponents' hands, in seat order.
  const std::vector<PlayerCardsZone*>& OpponentZones() const { return _opponents; }

  SelfPlayerCardsZone& SelfPlayerZone() const { return *_ownHand; }
  TableCardsZone& TableZone() const { return *_table; }

  /// All cards of the game, in any zone. Empty before the first deal.
  const std::vector<GameCard*>& Cards() const { return _cards; }

  /// Raised before all cards return to the deck and are dealt again. Afterwards, each GameCard object may represent a
  /// different playing card.
  Event<> DealStarting;

  /// A difference between the table and the server's state.
  struct Mismatch {
    std::string text;  // for the log
    std::string key;   // for analytics
  };

  /// Compares the cards on the table with a server update. Returns the first difference, if any.
  std::optional<Mismatch> FindMismatch(const Update& update) const;

  void OnCreate() override;
  void OnLateUpdate() override;

  void OnCardMove(data::Card card, std::optional<data::Card> downCard, std::int64_t playerId) override;
  void OnCardsRelease(const std::vector<DealtCard>& cardsToDeal) override;
  void OnPlayerTake(const std::vector<DealtCard>& cardsToDeal, int cardsToTakeCount, std::int64_t takerId) override;
  bool CardsReleaseStartAllowed() override;
  bool PlayerTakeStartAllowed() override;

  void OnTableCreatedOrReset(const Update& update) override;
  void OnGameplayEntered(const Update& update) override;
  void OnGameOver(const Update& update) override;
  bool GameOverStartAllowed() override;
  void OnValidateRoomState(const Update& update) override;
  void OnValidateTableSlots(const std::vector<data::TableSlot>& table, const std::vector<int>& selfCards) override;

 private:
  /// A card that goes from the deck to a hand or to the discard pile.
  struct Deal {
    CardsZone* zone;
    std::optional<int> cardCode;  // empty if the local player must not see the card
  };

  struct DealOptions {
    float delay = 0;  // in seconds, before the first card moves
    bool immediate = false;
    bool withSound = false;
  };

  void CreateCardsIfNeeded();
  void FillDeckCardsZone(const data::QuarnRoomGameData* data);
  float PerformDealing(const Update& update, bool immediate);
  std::vector<Deal> PlanDealing(const Update& update) const;
  std::vector<Deal> PlanDealing(const std::vector<DealtCard>& cards) const;
  void AddDeal(const DealtCard& card, std::vector<Deal>& deals) const;
  float ScheduleDealing(const std::vector<Deal>& deals, const DealOptions& options);
  void SetCardsToTableZone(const std::vector<data::TableSlot>& table);
  void MoveCardFromDeckToSlot(int cardCode, TableCardsZoneSlot& slot);
  void ResetCards(const Update& update);
  float MoveTableCardsTo(PlayerCardsZone& taker);
  void RollbackPendingCards();

  static void ValidatePendingCard(GameCard* card, std::optional<int> serverCardInSamePlace,
                                  const std::vector<int>& selfCards);
  bool IsOwnHandInSync(const std::vector<int>& serverCards) const;
  bool IsTableInSync(const std::vector<data::TableSlot>& table) const;

  void LayOutTable();
  void MoveZone(CardsZone& zone, Point stagePoint) const;

  const client::CardsMovementPresets& Presets() const;
  void AddDelay(float seconds);
  bool HasTimeElapsedSince(double time, float seconds) const;

  Inject<AnalService> _analytics;
  Inject<draw::Fonts> _pictures;
  Inject<GameSpecificPresetsService> _tablePresets;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<QuarnGameRoomUpdateProcessor> _processor;
  Inject<QuarnPresetsService> _presets;
  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Inject<SoundsAndVibrations> _sounds;
  Child<DeckCardsZone> _deck{"deck"};
  Child<ReleaseCardsZone> _discardPile{"release"};
  Child<TableCardsZone> _table{"table"};
  Child<SelfPlayerCardsZone> _ownHand{"hand"};
  Children<PlayerCardsZone> _opponents{"opponents"};
  NodeAnchor _tableTop{"tableTop"};
  NodeAnchor _tableTopBetweenPlayers{"tableTopInside"};
  NodeAnchor _tableBottom{"tableBottom"};
  GameCardSorter _sorter;
  std::vector<GameCard*> _cards;
  std::vector<Body*> _bodies;  // the same cards, for the sorter
  std::string _styleId;
  double _lastMoveTime = 0;
  double _lastDiscardTime = 0;
};

}  // namespace client
