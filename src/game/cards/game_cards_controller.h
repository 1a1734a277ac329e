#pragma once

#include "deck_cards_zone.h"
#include "game/table/interface_place.h"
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

/// The table of the card game. It moves the cards as the steps of the room say, and lets each step wait until the one
/// before has set its last card in motion.
class GameCardsController : public Space,
                            public IQuarnCardsActionsHandler,
                            public IQuarnStateCheckActionsHandler,
                            public IRoomStateActionsHandler<data::QuarnGame> {
 public:
  using Update = RoomUpdate<data::QuarnGame>;

  /// Takes the card backs of this preset of the table, from the next deal on.
  void SetCardStyle(std::string styleId) { _styleId = std::move(styleId); }

  /// The hand of a player. None, with a word in the log, if he does not sit here.
  PlayerCardsZone* GetPlayerCardsZone(std::int64_t playerId) const;

  /// The others' hands, in the order of the seats.
  const std::vector<PlayerCardsZone*>& OpponentsZones() const { return _opponents; }

  SelfPlayerCardsZone& SelfPlayerZone() const { return *_hand; }
  TableCardsZone& TableZone() const { return *_table; }

  /// How this game's cards go about: none before the first deal.
  const std::vector<GameCard*>& Cards() const { return _cards; }

  /// From now on each card may be another one.
  Event<> DealtAnew;

  /// What is not as the server says: for the log, and for the statistics.
  struct Fault {
    std::string text;
    std::string key;
  };

  /// What lies elsewhere than in this update, if anything does.
  std::optional<Fault> FindFault(const Update& update) const;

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
  /// A card that has left the stock: for a hand, or for the discard pile.
  struct Deal {
    CardsZone* zone;
    std::optional<int> card;
  };

  void CreateCardsIfNeeded();
  void FillDeckCardsZone(const data::QuarnRoomGameData* data);
  float PerformDealing(const Update& update, bool immediate);
  std::vector<Deal> FindDeals(const Update& update) const;
  std::vector<Deal> FindDeals(const std::vector<DealtCard>& cards) const;
  float MoveCardsFromDeck(const std::vector<Deal>& deals, float delay, bool immediate, bool withSound);
  void SetCardsToTableZone(const std::vector<data::TableSlot>& table);
  void ResetCards(const Update& update);
  void TakeBackPendingCards();

  bool IsHandRight(const std::vector<int>& cards) const;
  bool IsTableRight(const std::vector<data::TableSlot>& table) const;

  void LayTable();

  const client::CardsMovementPresets& Presets() const;
  void AddDelay(float seconds);
  bool HasPassedSince(double time, float seconds) const;

  Inject<AnalService> _analService;
  Inject<draw::Fonts> _fonts;
  Inject<GameSpecificPresetsService> _tablePresets;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<QuarnGameRoomUpdateProcessor> _processor;
  Inject<QuarnPresetsService> _presets;
  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Inject<SoundsAndVibrations> _sounds;
  Child<DeckCardsZone> _deck{"deck"};
  Child<ReleaseCardsZone> _release{"release"};
  Child<TableCardsZone> _table{"table"};
  Child<SelfPlayerCardsZone> _hand{"hand"};
  Children<PlayerCardsZone> _opponents{"opponents"};
  InterfacePlace _tableTop{"tableTop"};
  InterfacePlace _tableTopInside{"tableTopInside"};
  InterfacePlace _tableBottom{"tableBottom"};
  GameCardSorter _sorter;
  std::vector<GameCard*> _cards;
  std::vector<Body*> _bodies;  // the same, for the sorter
  std::string _styleId;
  double _lastMoveTime = 0;
  double _lastReleaseTime = 0;
};

}  // namespace client
