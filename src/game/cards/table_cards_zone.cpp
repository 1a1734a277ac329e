#include "table_cards_zone.h"

#include "data/quarn_rules.h"
#include "quarn_presets_service.h"
#include "self_player_cards_zone.h"

namespace client {

namespace {

constexpr int SlotCount = 6;
constexpr int SlotsPerRow = 3;

bool IsUsed(const TableCardsZoneSlot* slot) { return slot->HasAnyCard() || slot->IsTransferSlotActive(); }

/// Returns the position of one of `count` items that are centred around 0.
float GetCentredPosition(int index, int count, float spacing) {
  return (static_cast<float>(index) - static_cast<float>(count - 1) / 2) * spacing;
}

}  // namespace

void TableCardsZone::OnCreate() {
  for (int i = 0; i < SlotCount; ++i) {
    _slots.push_back(&Make<TableCardsZoneSlot>(GetNode()));
  }
  UpdateSlots();
  UpdateTransferring();
  _presentedRoom->Updated.Add(this, &TableCardsZone::UpdateTransferring);
}

void TableCardsZone::FitInto(std::span<const Rect> candidateAreas, float maxScale) {
  Point origin = GetSpace().PointOnPlane(candidateAreas.front().Centre());
  SetPose({{origin.x, origin.y, 0}});
  _candidateAreas.clear();
  for (const Rect& area : candidateAreas) {
    Point centre = GetSpace().PointOnPlane(area.Centre()) - origin;
    Point corner = centre - Point{area.width, area.height} * 0.5f;  // sizes on the table and the stage hardly differ
    _candidateAreas.push_back({corner.x, corner.y, area.width, area.height});
  }
  _maxScale = maxScale;
  UpdateSlots(/*immediate=*/true);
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
  bool isEmpty = !slot.DownCard;
  switch (action) {
    case TurnAction::Attack:
    case TurnAction::ThrowIn:
      return isEmpty && CanAttackWith(card, *update);
    case TurnAction::Defend:
      return !isEmpty && slot.DownCard->Card() && CanBeatOnTable(card, *slot.DownCard->Card(), *update);
    case TurnAction::Transfer:
      return isEmpty && slot.IsTransferSlotActive() && !slot.IsTransferSlotLocked() && HasValueOnTable(card.Value);
    default:
      return false;  // these actions have buttons instead
  }
}

bool TableCardsZone::CanAttackWith(data::Card card, const Update& update) const {
  bool hasAllowedValue = _cards.empty() || HasValueOnTable(card.Value);
  return hasAllowedValue && update.GameData->HasAttackSlots() && CanDefenderBeatAnotherCard(update);
}

/// A player who has decided to take the cards can't beat any more of them.
bool TableCardsZone::CanBeatOnTable(data::Card card, data::Card cardToBeat, const Update& update) const {
  const data::QuarnPlayer* taker = GetPlayerByRole(update, data::QuarnRoomPlayerGameplayState::Taker);
  bool isTaking = taker && taker->Id == _room->SelfPlayerId();
  data::CardSuit trumpSuit = data::AsCard(*update.GameData->TrumpCard).Suit;
  return !isTaking && CanBeat(card, cardToBeat, trumpSuit);
}

/// The defender needs a card in hand for each card that has to be beaten. The first card is always allowed, even if the
/// update reports no cards for the defender.
bool TableCardsZone::CanDefenderBeatAnotherCard(const Update& update) const {
  using State = data::QuarnRoomPlayerGameplayState;
  for (const data::QuarnPlayer* player : update.GetSpecificPlayers()) {
    if (player->GameData && (player->GameData->State == State::Defender || player->GameData->State == State::Taker)) {
      auto unbeatenCount = std::ranges::count_if(_slots, [](auto* slot) { return slot->DownCard && !slot->UpCard; });
      bool isStartOfAttack = _cards.empty();
      return isStartOfAttack || player->GameData->CardsCount > unbeatenCount;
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
  if (slot.DownCard) {
    slot.UpCard = &card;
  } else {
    slot.DownCard = &card;
  }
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
  card.Reparent(GetNode(), {});  // so that it doesn't move with its slot; the next zone sets its target
  for (TableCardsZoneSlot* slot : _slots) {
    if (slot->DownCard == &card) {
      slot->DownCard = nullptr;
    }
    if (slot->UpCard == &card) {
      slot->UpCard = nullptr;
    }
  }
  UpdateSlots();
}

void TableCardsZone::RemoveUnconfirmedCard(GameCard& card) {
  card.MoveCard(*GetSpace().GetNode().FindInTree<SelfPlayerCardsZone>());
  // If an attacking card has left a gap between the others, close it by moving the empty slot to the end.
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

/// At the end of an attack, its cards stay on the table until an animation removes them one by one. Cards that the
/// local player has just played don't count, because they belong to the next attack.
bool TableCardsZone::HasCardsOfPreviousAttack() const {
  const Update* update = _presentedRoom->RoomUpdateData().get();
  bool isAttackOver = update && update->GameData && update->GameData->Table.empty();
  bool areCardsLeaving = DisplayedCardCount() > CardsCount();  // they already belong to their next zone
  return areCardsLeaving || (isAttackOver && !std::ranges::all_of(_cards, &GameCard::MovePending));
}

void TableCardsZone::UpdateTransferring() {
  const Update* update = _presentedRoom->RoomUpdateData().get();
  const data::QuarnSettings* settings = _room->GameSettings();
  const data::QuarnRoomPlayerGameData* self = update ? update->GetPlayerGameDataById(_room->SelfPlayerId()) : nullptr;
  bool isTransferringMode = settings && settings->Mode == data::QuarnGameMode::Transferring;
  bool isDefender = self && self->State == data::QuarnRoomPlayerGameplayState::Defender;
  ShowTransferSlot(isTransferringMode && isDefender && CanDefenderTransfer(*update));
}

void TableCardsZone::ShowTransferSlot(bool canTransfer) {
  if (canTransfer != _isTransferSlotShown) {
    _isTransferSlotShown = canTransfer;
    UpdateSlots();
  }
}

void TableCardsZone::UpdateSlots(bool immediate) {
  ChooseTransferSlot();
  auto usedCount = static_cast<int>(std::ranges::count_if(_slots, IsUsed));
  int usedIndex = 0;
  for (TableCardsZoneSlot* slot : _slots) {
    bool isUsed = IsUsed(slot);
    slot->GetNode().SetTouchable(isUsed);
    if (isUsed) {
      MoveSlot(*slot, GetSlotPose(usedIndex, usedCount), immediate);
      ++usedIndex;
    }
  }
}

/// Makes the first free slot the transfer slot, if one is needed.
void TableCardsZone::ChooseTransferSlot() {
  auto firstFreeSlot = std::ranges::find(_slots, nullptr, &TableCardsZoneSlot::DownCard);
  for (auto slot = _slots.begin(); slot != _slots.end(); ++slot) {
    bool isTransferSlot = _isTransferSlotShown && slot == firstFreeSlot;
    (*slot)->SetIsTransferSlot(isTransferSlot, _presets->CardsMovementPresets.TransferSlotLockTime);
  }
}

/// A new slot appears in its place immediately instead of sliding there. It is new until its first card, which is
/// already assigned to it, has moved to this zone.
void TableCardsZone::MoveSlot(TableCardsZoneSlot& slot, const Pose& pose, bool immediate) const {
  slot.SetTargetPose(pose);
  bool isNewSlot = std::ranges::none_of(slot.GetCards(), [&](GameCard* card) { return card->CurrentZone() == this; });
  if (immediate || isNewSlot) {
    slot.Settle();
  }
}

/// Returns the area where content of the required size fits at the largest scale, and that scale.
std::pair<Rect, float> TableCardsZone::FindBestArea(Point requiredSize) const {
  auto scaleIn = [&](const Rect& area) {
    return std::min({_maxScale, area.width / requiredSize.x, area.height / requiredSize.y});
  };
  const Rect& bestArea = *std::ranges::max_element(_candidateAreas, {}, scaleIn);
  return {bestArea, scaleIn(bestArea)};
}

/// Arranges the slots in one or two rows. If space is tight, the lower row first overlaps the upper one, with all cards
/// still readable. Only then do the cards shrink.
Pose TableCardsZone::GetSlotPose(int index, int count) const {
  constexpr Point SlotSize{252, 350};
  constexpr float MinRowSpacing = 280;
  constexpr float RowElevation = 6;  // so that the lower row lies on top
  int rowCount = count > SlotsPerRow ? 2 : 1;
  int columnCount = std::min(count, SlotsPerRow);
  float requiredWidth = SlotSize.x + static_cast<float>(columnCount - 1) * _slotSpacings->x;
  float requiredHeight = SlotSize.y + static_cast<float>(rowCount - 1) * MinRowSpacing;
  auto [area, scale] = FindBestArea({requiredWidth, requiredHeight});
  float availableRowSpacing = area.height / scale - SlotSize.y;
  float rowSpacing = std::clamp(availableRowSpacing, MinRowSpacing, _slotSpacings->y);
  int row = index / SlotsPerRow;
  int column = index % SlotsPerRow;
  int slotsInRow = std::min(count - row * SlotsPerRow, SlotsPerRow);
  float x = GetCentredPosition(column, slotsInRow, _slotSpacings->x);
  float y = GetCentredPosition(row, rowCount, rowSpacing);
  Point centre = area.Centre();
  return {{centre.x + x * scale, centre.y + y * scale, RowElevation * static_cast<float>(row)}, {}, scale};
}

}  // namespace client
