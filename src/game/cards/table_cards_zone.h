#pragma once

#include <span>

#include "cards_zone.h"
#include "game_card.h"
#include "room/room_data_model.h"
#include "table_cards_zone_slot.h"

namespace client {

enum class TurnAction { Attack = 0, Defend = 1, Transfer = 2, Pass = 3, Take = 4, ThrowIn = 5 };

/// A slot where a card can be played, and the resulting action.
struct TableSlotTurnAction {
  TableCardsZoneSlot* slot = nullptr;
  TurnAction action = TurnAction::Attack;
};

/// The slots in the middle of the table, which hold the cards of the current attack. Slots with cards come before empty
/// slots.
class TableCardsZone : public CardsZone {
 public:
  CardsZoneType ZoneType() const override { return CardsZoneType::Table; }

  /// Moves the cards into the area of the stage where they can be largest, up to `maxScale`. If several areas are
  /// equally good, uses the first.
  void FitInto(std::span<const Rect> candidateAreas, float maxScale);

  /// Returns the slots where a card can be played with one of these actions.
  std::vector<TableSlotTurnAction> GetSlotsForTurnAction(const GameCard& card,
                                                         std::span<const TurnAction> actions) const;

  void PlaceCardInSlot(GameCard& card, TableCardsZoneSlot& slot, bool immediate = false);

  const std::vector<TableCardsZoneSlot*>& GetSlots() const { return _slots; }
  TableCardsZoneSlot* GetSlotWithDownCard(data::Card card) const;  // or null
  TableCardsZoneSlot* GetNextFreeSlot() const;                     // or null

  std::vector<GameCard*> GetCardsOnTable() const;                // slot by slot, the lower card first
  std::vector<GameCard*> GetCardsOnTableInDiscardOrder() const;  // slot by slot, the upper card first
  bool CheckIfAnyCardIsTweeningOntoTable() const;

  /// True while cards of the previous attack are still on the table. No new cards can be played until they are gone.
  bool HasCardsOfPreviousAttack() const;

  /// True while the local player can transfer the attack to the next player. Becomes false as soon as the local player
  /// plays a card.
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
  bool CanAttackWith(data::Card card, const Update& update) const;
  bool CanBeatOnTable(data::Card card, data::Card cardToBeat, const Update& update) const;
  bool CanDefenderBeatAnotherCard(const Update& update) const;
  bool HasValueOnTable(data::CardValue value) const;
  void UpdateTransferring();
  void ShowTransferSlot(bool canTransfer);
  void UpdateSlots(bool immediate = false);
  void ChooseTransferSlot();
  void MoveSlot(TableCardsZoneSlot& slot, const Pose& pose, bool immediate) const;
  std::pair<Rect, float> FindBestArea(Point requiredSize) const;
  Pose GetSlotPose(int index, int count) const;

  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Inject<QuarnPresetsService> _presets;
  Setting<Point> _slotSpacings{"slotSpacings", {276, 352}};     // horizontally and vertically
  std::vector<Rect> _candidateAreas{{-540, -960, 1080, 1920}};  // relative to this zone
  float _maxScale = 1;
  std::vector<TableCardsZoneSlot*> _slots;
  bool _isTransferSlotShown = false;
};

}  // namespace client
