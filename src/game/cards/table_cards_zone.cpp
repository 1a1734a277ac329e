#include "table_cards_zone.h"

#include "data/quarn_rules.h"
#include "quarn_presets_service.h"
#include "self_player_cards_zone.h"

namespace client {

namespace {

constexpr int SlotsCount = 6;
constexpr int SlotsColumns = 3;

}  // namespace

void TableCardsZone::OnCreate() {
  for (int i = 0; i < SlotsCount; ++i) {
    _slots.push_back(&Make<TableCardsZoneSlot>(GetNode()));
  }
  UpdateSlots();
  UpdateTransferring();
  _presentedRoom->Updated.Add(this, &TableCardsZone::UpdateTransferring);
}

void TableCardsZone::LayInto(std::span<const Rect> areas, float mostScale) {
  Point place = GetSpace().Touch(areas.front().Centre());
  SetPose({{place.x, place.y, 0}});
  _areas.clear();
  for (const Rect& area : areas) {
    Point corner = GetSpace().Touch(area.Centre()) - place - Point{area.width, area.height} * 0.5f;
    _areas.push_back({corner.x, corner.y, area.width, area.height});
  }
  _mostScale = mostScale;
  UpdateSlots(true);
}

std::vector<TableSlotTurnAction> TableCardsZone::GetSlotsForTurnAction(const GameCard& card,
                                                                       std::span<const TurnAction> actions) const {
  std::vector<TableSlotTurnAction> places;
  for (TableCardsZoneSlot* slot : _slots) {
    for (TurnAction action : actions) {
      if (card.Card() && CanPlaceCardInSlot(*slot, *card.Card(), action)) {
        places.push_back({slot, action});
      }
    }
  }
  return places;
}

bool TableCardsZone::CanPlaceCardInSlot(const TableCardsZoneSlot& slot, data::Card card, TurnAction action) const {
  const Update* update = _presentedRoom->RoomUpdateData().get();
  if (!slot.HasPlace() || !update || !update->GameData || !update->GameData->TrumpCard) {
    return false;
  }
  switch (action) {
    case TurnAction::Attack:
    case TurnAction::ThrowIn:
      return !slot.DownCard && update->GameData->HasAttackSlots() && CanDefenderTakeOneMore(*update) &&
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
      return false;  // these have buttons
  }
}

/// All cards that attack have to be beaten with what is in the defender's hand.
bool TableCardsZone::CanDefenderTakeOneMore(const Update& update) const {
  using State = data::QuarnRoomPlayerGameplayState;
  for (const data::QuarnPlayer* player : update.GetSpecificPlayers()) {
    if (player->GameData && (player->GameData->State == State::Defender || player->GameData->State == State::Taker)) {
      auto open = std::ranges::count_if(_slots, [](auto* slot) { return slot->DownCard && !slot->UpCard; });
      return _cards.empty() || player->GameData->CardsCount > open;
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
  UpdateSlots(immediate);  // the card flies to where the slot is now
  card.MoveCard(*this, {.immediate = immediate});
}

void TableCardsZone::PlaceCard(GameCard& card) {
  auto holds = [&card](TableCardsZoneSlot* slot) { return slot->DownCard == &card || slot->UpCard == &card; };
  if (auto slot = std::ranges::find_if(_slots, holds); slot != _slots.end()) {
    card.Join((*slot)->GetNode(), (*slot)->PlaceOf(card));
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
  card.MoveCard(*GetSpace().GetNode().FindBelow<SelfPlayerCardsZone>());
  // The next ones close the gap.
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

/// They wait for their turn to leave, or even for the step that sends them away. Own cards may lie there already.
bool TableCardsZone::HasLastBout() const {
  const Update* update = _presentedRoom->RoomUpdateData().get();
  bool isOver = update && update->GameData && update->GameData->Table.empty();
  return ApparentCardCount() > CardsCount() ||
         (isOver && std::ranges::any_of(_cards, [](const GameCard* card) { return !card->MovePending(); }));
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

/// Lays out the slots that are needed, and offers the first free one for a transfer. Those that nobody has seen yet
/// jump to their place; one that a card is about to leave stays. The others lie out of sight, where no finger may find
/// them.
void TableCardsZone::UpdateSlots(bool immediate) {
  auto firstFree = std::ranges::find(_slots, nullptr, &TableCardsZoneSlot::DownCard);
  for (auto slot = _slots.begin(); slot != _slots.end(); ++slot) {
    (*slot)->SetTransferSlot(_isTransferSlotShown && slot == firstFree,
                             _presets->CardsMovementPresets.TransferSlotLockTime);
  }
  auto isNeeded = [](const TableCardsZoneSlot* slot) { return slot->HasAnyCard() || slot->IsTransferSlotActive(); };
  for (TableCardsZoneSlot* slot : _slots) {
    slot->GetNode().SetTouched(isNeeded(slot));
  }
  auto count = static_cast<int>(std::ranges::count_if(_slots, isNeeded));
  for (int i = 0; i < count; ++i) {
    TableCardsZoneSlot& slot = *_slots[i];
    if (!isNeeded(&slot)) {
      continue;
    }
    slot.SetGoal(PlaceOfSlot(i, count));
    bool isNew = std::ranges::none_of(slot.GetCards(), [&](GameCard* card) { return card->CurrentZone() == this; });
    if (immediate || isNew) {
      slot.Settle();
    }
  }
}

/// Where something of this size can be largest, and how large.
std::pair<Rect, float> TableCardsZone::FindRoom(Point needed) const {
  auto scaleIn = [&](const Rect& area) {
    return std::min({_mostScale, area.width / needed.x, area.height / needed.y});
  };
  const Rect& best = *std::ranges::max_element(_areas, {}, scaleIn);
  return {best, scaleIn(best)};
}

/// One row or two. These come closer to each other rather than get smaller, as long as one can read all cards: the
/// lower one lies over the other.
Pose TableCardsZone::PlaceOfSlot(int index, int count) const {
  constexpr Point Slot{252, 350};
  constexpr float LeastRowSpacing = 280;
  int rows = count > SlotsColumns ? 2 : 1;
  auto columns = static_cast<float>(std::min(count, SlotsColumns));
  auto [area, scale] =
      FindRoom({Slot.x + (columns - 1) * _slotSpacings->x, Slot.y + static_cast<float>(rows - 1) * LeastRowSpacing});
  int row = index / SlotsColumns;
  int inRow = std::min(count - row * SlotsColumns, SlotsColumns);
  float x = (static_cast<float>(index % SlotsColumns) - static_cast<float>(inRow - 1) / 2) * _slotSpacings->x;
  float rowSpacing = std::clamp(area.height / scale - Slot.y, LeastRowSpacing, _slotSpacings->y);
  float y = (static_cast<float>(row) - static_cast<float>(rows - 1) / 2) * rowSpacing;
  Point middle = area.Centre();
  constexpr float HeightOfRow = 6;
  return {{middle.x + x * scale, middle.y + y * scale, HeightOfRow * static_cast<float>(row)}, {}, scale};
}

}  // namespace client
