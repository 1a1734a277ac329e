#include "table_cards_zone.h"

#include "data/quarn_rules.h"
#include "quarn_presets_service.h"
#include "self_player_cards_zone.h"

namespace client {

namespace {

constexpr int SlotCount = 6;
constexpr int SlotColumns = 3;

}  // namespace

void TableCardsZone::OnCreate() {
  for (int i = 0; i < SlotCount; ++i) {
    _slots.push_back(&Make<TableCardsZoneSlot>(GetNode()));
  }
  UpdateSlots();
  UpdateTransferring();
  _presentedRoom->Updated.Add(this, &TableCardsZone::UpdateTransferring);
}

void TableCardsZone::FitInto(std::span<const Rect> areas, float maxScale) {
  Point position = GetSpace().PointOnPlane(areas.front().Centre());
  SetPose({{position.x, position.y, 0}});
  _areas.clear();
  for (const Rect& area : areas) {
    Point corner = GetSpace().PointOnPlane(area.Centre()) - position - Point{area.width, area.height} * 0.5f;
    _areas.push_back({corner.x, corner.y, area.width, area.height});
  }
  _maxScale = maxScale;
  UpdateSlots(true);
}

std::vector<TableSlotTurnAction> TableCardsZone::GetSlotsForTurnAction(const GameCard& card,
                                                                       std::span<const TurnAction> actions) const {
  std::vector<TableSlotTurnAction> targets;
  for (TableCardsZoneSlot* slot : _slots) {
    for (TurnAction action : actions) {
      if (card.Card() && CanPlaceCardInSlot(*slot, *card.Card(), action)) {
        targets.push_back({slot, action});
      }
    }
  }
  return targets;
}

bool TableCardsZone::CanPlaceCardInSlot(const TableCardsZoneSlot& slot, data::Card card, TurnAction action) const {
  const Update* update = _presentedRoom->RoomUpdateData().get();
  if (!slot.HasPlace() || !update || !update->GameData || !update->GameData->TrumpCard) {
    return false;
  }
  switch (action) {
    case TurnAction::Attack:
    case TurnAction::ThrowIn:
      return !slot.DownCard && update->GameData->HasAttackSlots() && CanDefenderBeatAnotherCard(*update) &&
             (_cards.empty() || HasValueOnTable(card.Value));
    case TurnAction::Defend: {
      auto* taker = GetPlayerByRole(*update, data::QuarnRoomPlayerGameplayState::Taker);
      bool isTaking = taker && taker->Id == _room->SelfPlayerId();
      return slot.DownCard && slot.DownCard->Card() && !isTaking &&
             CanBeat(card, *slot.DownCard->Card(), data::AsCard(*update->GameData->TrumpCard).Suit);
    }
    case TurnAction::Transfer:
      return !slot.DownCard && slot.IsTransferSlotActive() && !slot.IsTransferSlotLocked() &&
             HasValueOnTable(card.Value);
    default:
      return false;  // these have buttons instead
  }
}

/// The defender needs a card in hand for each card that has to be beaten.
bool TableCardsZone::CanDefenderBeatAnotherCard(const Update& update) const {
  using State = data::QuarnRoomPlayerGameplayState;
  for (const data::QuarnPlayer* player : update.GetSpecificPlayers()) {
    if (player->GameData && (player->GameData->State == State::Defender || player->GameData->State == State::Taker)) {
      auto unbeatenCount = std::ranges::count_if(_slots, [](auto* slot) { return slot->DownCard && !slot->UpCard; });
      return _cards.empty() || player->GameData->CardsCount > unbeatenCount;
    }
  }
  return false;
}

bool TableCardsZone::HasValueOnTable(data::CardValue value) const {
  return std::ranges::any_of(_cards, [value](auto* card) { return card->Card() && card->Card()->Value == value; });
}

void TableCardsZone::PlaceCardInSlot(GameCard& card, TableCardsZoneSlot& slot, bool immediate) {
  if (!slot.HasPlace()) {
    LogError("Unable to place card {0} in slot {1} - no free place found", card.DebugData(), slot.GetNode().Name());
    return;
  }
  (slot.DownCard ? slot.UpCard : slot.DownCard) = &card;
  UpdateSlots(immediate);  // first, because the card flies to the slot's new position
  card.MoveCard(*this, {.immediate = immediate});
}

void TableCardsZone::PlaceCard(GameCard& card) {
  auto holds = [&card](TableCardsZoneSlot* slot) { return slot->DownCard == &card || slot->UpCard == &card; };
  if (auto slot = std::ranges::find_if(_slots, holds); slot != _slots.end()) {
    card.Reparent((*slot)->GetNode(), (*slot)->GetCardPose(card));
  }
}

void TableCardsZone::RemoveCard(GameCard& card) {
  CardsZone::RemoveCard(card);
  for (TableCardsZoneSlot* slot : _slots) {
    slot->DownCard = slot->DownCard == &card ? nullptr : slot->DownCard;
    slot->UpCard = slot->UpCard == &card ? nullptr : slot->UpCard;
  }
  UpdateSlots();
}

void TableCardsZone::RemoveUnconfirmedCard(GameCard& card) {
  card.MoveCard(*GetSpace().GetNode().FindDescendant<SelfPlayerCardsZone>());
  // Move the following slots up to close the gap.
  if (auto gap = std::ranges::find_if_not(_slots, &TableCardsZoneSlot::HasAnyCard); gap != _slots.end()) {
    std::rotate(gap, gap + 1, _slots.end());
    UpdateSlots();
  }
}

TableCardsZoneSlot* TableCardsZone::GetSlotWithDownCard(data::Card card) const {
  auto holds = [card](TableCardsZoneSlot* slot) { return slot->DownCard && slot->DownCard->Card() == card; };
  auto found = std::ranges::find_if(_slots, holds);
  return found == _slots.end() ? nullptr : *found;
}

TableCardsZoneSlot* TableCardsZone::GetNextFreeSlot() const {
  auto found = std::ranges::find_if_not(_slots, &TableCardsZoneSlot::HasAnyCard);
  return found == _slots.end() ? nullptr : *found;
}

std::vector<GameCard*> TableCardsZone::GetCardsOnTable() const {
  std::vector<GameCard*> cards;
  for (TableCardsZoneSlot* slot : _slots) {
    std::ranges::copy(slot->GetCards(), std::back_inserter(cards));
  }
  return cards;
}

std::vector<GameCard*> TableCardsZone::GetCardsOnTableInDiscardOrder() const {
  std::vector<GameCard*> cards;
  for (TableCardsZoneSlot* slot : _slots) {
    std::ranges::copy(slot->GetCards() | std::views::reverse, std::back_inserter(cards));
  }
  return cards;
}

bool TableCardsZone::CheckIfAnyCardIsTweeningOntoTable() const {
  return std::ranges::any_of(_cards, &GameCard::IsFlying);
}

/// Cards of the last bout may still be waiting for their delay, or for the step that removes them. The player's own
/// pending cards don't count.
bool TableCardsZone::HasCardsOfLastBout() const {
  const Update* update = _presentedRoom->RoomUpdateData().get();
  bool isBoutOver = update && update->GameData && update->GameData->Table.empty();
  return DisplayedCardCount() > CardsCount() ||
         (isBoutOver && std::ranges::any_of(_cards, [](const GameCard* card) { return !card->MovePending(); }));
}

void TableCardsZone::UpdateTransferring() {
  const Update* update = _presentedRoom->RoomUpdateData().get();
  const data::QuarnSettings* settings = _room->GameSettings();
  auto* self = update ? update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0)) : nullptr;
  ShowTransferSlot(self && settings && settings->Mode == data::QuarnGameMode::Transferring &&
                   self->State == data::QuarnRoomPlayerGameplayState::Defender && CanDefenderTransfer(*update));
}

void TableCardsZone::ShowTransferSlot(bool canTransfer) {
  if (std::exchange(_isTransferSlotShown, canTransfer) != canTransfer) {
    UpdateSlots();
  }
}

/// Lays out the slots in use, and offers the first free one for a transfer. New slots appear in place instead of
/// sliding there. Emptied slots don't move, because the leaving card is still attached to them. Unused slots ignore
/// touches.
void TableCardsZone::UpdateSlots(bool immediate) {
  auto firstFreeSlot = std::ranges::find(_slots, nullptr, &TableCardsZoneSlot::DownCard);
  for (auto slot = _slots.begin(); slot != _slots.end(); ++slot) {
    (*slot)->SetTransferSlot(_isTransferSlotShown && slot == firstFreeSlot,
                             _presets->CardsMovementPresets.TransferSlotLockTime);
  }
  auto isNeeded = [](const TableCardsZoneSlot* slot) { return slot->HasAnyCard() || slot->IsTransferSlotActive(); };
  for (TableCardsZoneSlot* slot : _slots) {
    slot->GetNode().SetTouchable(isNeeded(slot));
  }
  auto count = static_cast<int>(std::ranges::count_if(_slots, isNeeded));
  for (int i = 0; i < count; ++i) {
    TableCardsZoneSlot& slot = *_slots[i];
    if (!isNeeded(&slot)) {
      continue;
    }
    slot.SetTargetPose(GetSlotPose(i, count));
    bool isNewSlot = std::ranges::none_of(slot.GetCards(), [&](GameCard* card) { return card->CurrentZone() == this; });
    if (immediate || isNewSlot) {
      slot.Settle();
    }
  }
}

/// Returns the area where content of the required size can be largest, and its scale there.
std::pair<Rect, float> TableCardsZone::FindBestArea(Point requiredSize) const {
  auto scaleIn = [&](const Rect& area) {
    return std::min({_maxScale, area.width / requiredSize.x, area.height / requiredSize.y});
  };
  const Rect& bestArea = *std::ranges::max_element(_areas, {}, scaleIn);
  return {bestArea, scaleIn(bestArea)};
}

/// Arranges the slots in one or two rows. If space is tight, the lower row first overlaps the upper one, with all cards
/// still readable. Only then do the cards shrink.
Pose TableCardsZone::GetSlotPose(int index, int count) const {
  constexpr Point SlotSize{252, 350};
  constexpr float MinRowSpacing = 280;
  int rows = count > SlotColumns ? 2 : 1;
  auto columns = static_cast<float>(std::min(count, SlotColumns));
  auto [area, scale] = FindBestArea(
      {SlotSize.x + (columns - 1) * _slotSpacings->x, SlotSize.y + static_cast<float>(rows - 1) * MinRowSpacing});
  int row = index / SlotColumns;
  int slotsInRow = std::min(count - row * SlotColumns, SlotColumns);
  float x = (static_cast<float>(index % SlotColumns) - static_cast<float>(slotsInRow - 1) / 2) * _slotSpacings->x;
  float rowSpacing = std::clamp(area.height / scale - SlotSize.y, MinRowSpacing, _slotSpacings->y);
  float y = (static_cast<float>(row) - static_cast<float>(rows - 1) / 2) * rowSpacing;
  Point middle = area.Centre();
  constexpr float RowElevation = 6;
  return {{middle.x + x * scale, middle.y + y * scale, RowElevation * static_cast<float>(row)}, {}, scale};
}

}  // namespace client
