#pragma once

#include <span>

#include "cards_zone.h"
#include "game_card.h"
#include "room/room_data_model.h"
#include "table_cards_zone_slot.h"

namespace client {

enum class TurnAction { Attack = 0, Defend = 1, Transfer = 2, Pass = 3, Take = 4, ThrowIn = 5 };

/// A place where a card may be laid, and what that means.
struct TableSlotTurnAction {
  TableCardsZoneSlot* slot = nullptr;
  TurnAction action = TurnAction::Attack;
};

/// The middle of the table, where the cards of a bout lie. The slots that hold cards come first.
class TableCardsZone : public CardsZone {
 public:
  CardsZoneType ZoneType() const override { return CardsZoneType::Table; }

  /// Takes the cards into one of these parts of the stage: where they can be largest, but no larger than that. Where
  /// two are as good, it is the first.
  void LayInto(std::span<const Rect> areas, float mostScale);

  /// What the player may do with a card, as the table shows it.
  std::vector<TableSlotTurnAction> GetSlotsForTurnAction(const GameCard& card,
                                                         std::span<const TurnAction> actions) const;

  void PlaceCardInSlot(GameCard& card, TableCardsZoneSlot& slot, bool immediate = false);

  const std::vector<TableCardsZoneSlot*>& GetSlots() const { return _slots; }
  TableCardsZoneSlot* GetSlotWithDownCard(data::Card card) const;  // or none
  TableCardsZoneSlot* GetNextFreeSlot() const;                     // or none

  std::vector<GameCard*> GetCardsOnTable() const;                // slot by slot, from below
  std::vector<GameCard*> GetCardsOnTableInDiscardOrder() const;  // what beats goes before what it has beaten
  bool CheckIfAnyCardIsTweeningOntoTable() const;

  /// Whether one still sees cards of a bout that is over. Until they have left, nobody plays.
  bool HasLastBout() const;

  /// Whether the player is offered to hand the attack on. It ends with any card that he lays.
  bool IsTransferSlotShown() const { return _isTransferSlotShown; }
  bool IsTransferSlotLocked() const { return std::ranges::any_of(_slots, &TableCardsZoneSlot::IsTransferSlotLocked); }
  void OnDefenderPlayedCard() { ShowTransferSlot(false); }

  void OnCreate() override;
  void RemoveCard(GameCard& card) override;
  void PlaceCard(GameCard& card) override;
  void RemoveUnconfirmedCard(GameCard& card) override;

 private:
  using Update = data::RoomUpdateDataOf<data::QuarnGame>;

  bool CanPlaceCardInSlot(const TableCardsZoneSlot& slot, data::Card card, TurnAction action) const;
  bool CanDefenderTakeOneMore(const Update& update) const;
  bool HasValueOnTable(data::CardValue value) const;
  void UpdateTransferring();
  void ShowTransferSlot(bool canTransfer);
  void UpdateSlots(bool immediate = false);
  std::pair<Rect, float> FindRoom(Point needed) const;
  Pose PlaceOfSlot(int index, int count) const;

  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Inject<QuarnPresetsService> _presets;
  Setting<Point> _slotSpacings{"slotSpacings", {276, 352}};  // between neighbours, and between the rows
  std::vector<Rect> _areas{{-540, -960, 1080, 1920}};        // from its place
  float _mostScale = 1;
  std::vector<TableCardsZoneSlot*> _slots;
  bool _isTransferSlotShown = false;
};

}  // namespace client
