#include "quarn_game_cards_input_controller.h"

#include "data/quarn_rules.h"
#include "game/table/in_game_notifications_scheduler.h"
#include "game/table/tap.h"
#include "game_cards_controller.h"
#include "quarn_presets_service.h"
#include "room/quarn_game_actions.h"
#include "services/saves/player_storage_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

namespace {

/// True if a card already belongs to a hand, but still waits on the deck or the table until its flight starts.
bool IsWaitingToFly(const GameCard& card) { return card.IsFlying() && !card.HasFlightStarted(); }

/// True if a movement goes up by at least half as much as it goes to the side. y points down.
bool IsUpward(Point offset) { return std::abs(offset.x) <= -2 * offset.y; }

Point LimitLength(Point offset, float maxLength) {
  float length = std::hypot(offset.x, offset.y);
  return length > maxLength ? offset * (maxLength / length) : offset;
}

}  // namespace

void QuarnGameCardsInputController::OnCreate() {
  _cardsController = GetNode().Find<GameCardsController>();
  _processor->CardsActionsHandlers.Add(this);
  _processor->RoomStateActionsHandlers.Add(this);
  _cardsController->DealStarting.Add(this, [this] {
    CancelSelectionMode();
    ReleaseCard();
  });
}

// Pointer input.

/// Grabs every pointer, to know how many fingers are on the screen.
bool QuarnGameCardsInputController::OnGrab(const Pointer& pointer) {
  bool isSecondFinger = pointer.fingerCount > 1;
  bool isIgnoredSecondTap = pointer.isDoubleClick && _shouldIgnoreSecondTap;
  if (isSecondFinger || isIgnoredSecondTap) {
    return true;
  }
  _shouldIgnoreSecondTap = _isSelectionModeActive;  // after a choice, a second tap must not pick up a card
  if (_isSelectionModeActive) {
    HandleSelectionTap(pointer.position);
  } else if (GameCard* card = FindOwnCard(pointer.position)) {
    RecordTapTime();
    _isCardPulledOut = false;
    SelectCard(*card, pointer);
  }
  return true;
}

void QuarnGameCardsInputController::RecordTapTime() {
  constexpr std::size_t MaxTapTimes = 2;  // enough to detect a double tap
  if (_tapTimes.size() == MaxTapTimes) {
    _tapTimes.erase(_tapTimes.begin());
  }
  _tapTimes.push_back(Loop::Current().GameTime.Now());
}

/// Finds only cards in the local player's hand, because no others are touchable.
GameCard* QuarnGameCardsInputController::FindOwnCard(Point stagePoint) const {
  GameCard* card = _cardsController->FindAt<GameCard>(stagePoint);
  return card && !IsWaitingToFly(*card) ? card : nullptr;
}

void QuarnGameCardsInputController::SelectCard(GameCard& card, const Pointer& pointer) {
  constexpr float DragSpeed = 30;
  ReleaseCard();
  LogInfo("Select card {0}", card.GetNode().Name());
  _card = &card;
  _fingerId = pointer.finger;
  _pickPosition = pointer.position;
  _recentMovementStart = pointer.position;
  _hasBeenOutsideHand = false;
  DragTo(pointer.position);
  card.CancelFlight();
  card.Reparent(*_dragHolder, {_presets->CardsMovementPresets.CardOffsetFromFinger});
  card.SetFollowSpeed(DragSpeed);
  card.SetCardSelected(true);
}

void QuarnGameCardsInputController::OnDrag(const Pointer& pointer) {
  if (_card && !_isSelectionModeActive && pointer.finger == _fingerId) {
    BrowseHand(pointer);
    DragTo(pointer.position);
  }
}

/// Selects the card under the finger while the finger slides along the hand. An upward movement pulls the selected card
/// out of the hand.
void QuarnGameCardsInputController::BrowseHand(const Pointer& pointer) {
  constexpr float MaxTapDistance = 60;
  Point dragOffset = pointer.position - _pickPosition;
  float dragDistance = std::hypot(dragOffset.x, dragOffset.y);
  Point recentMovement = TrackMovement(pointer.position);
  bool isSlidingSideways = !IsUpward(dragOffset) && dragDistance > MaxTapDistance;
  if (isSlidingSideways) {
    _tapTimes.clear();  // not a tap; a quick upward flick still plays the card like one
  }
  bool isPastThreshold = dragDistance > _presets->CardsMovementPresets.SwitchSelectionDragThreshold;
  if (_isCardPulledOut || !isPastThreshold) {
    return;
  }
  _isCardPulledOut = IsUpward(dragOffset);
  if (!_isCardPulledOut) {
    SwitchToCardUnderFinger(pointer, recentMovement);
  }
}

void QuarnGameCardsInputController::SwitchToCardUnderFinger(const Pointer& pointer, Point recentMovement) {
  GameCard* card = FindCardInHand(pointer.position);
  if (card == _card.Get()) {
    return;
  }
  _tapTimes.clear();  // sliding to another card is not a tap
  bool isPullingCardOut = IsUpward(recentMovement);
  if (card && !isPullingCardOut) {  // pulling a card out at an angle must not select its neighbour
    SelectCard(*card, pointer);
  }
}

/// Returns the finger's recent movement. Spans several pointer events, because the movement between two events is too
/// short to have a clear direction.
Point QuarnGameCardsInputController::TrackMovement(Point fingerPosition) {
  constexpr float MaxLength = 20;
  Point recentMovement = fingerPosition - _recentMovementStart;
  _recentMovementStart = fingerPosition - LimitLength(recentMovement, MaxLength);
  return recentMovement;
}

/// Returns the card that would be under the finger if no card were being dragged.
GameCard* QuarnGameCardsInputController::FindCardInHand(Point stagePoint) const {
  const SelfPlayerCardsZone& hand = _cardsController->SelfPlayerZone();
  GameCard* found = nullptr;
  hand.ForEachCardPose([&](GameCard& card, const Pose& pose) {
    Point offsetFromCentre = _cardsController->PointOnPlane(stagePoint, hand.WorldPose() * pose);
    bool isUnderFinger = card.GetNode().Area().Contains(offsetFromCentre + card.GetNode().Size() * 0.5f);
    if (isUnderFinger && !IsWaitingToFly(card)) {
      found = &card;  // cards further to the right are on top
    }
  });
  return found;
}

/// Moves the dragged card with the finger. The closer it gets to the table, the flatter and smaller it becomes.
void QuarnGameCardsInputController::DragTo(Point stagePoint) {
  constexpr float HeightAboveTable = 230;
  constexpr Rotation Flat;
  const CardsMovementPresets& presets = _presets->CardsMovementPresets;
  _fingerPosition = stagePoint;
  float dragHeight = std::max(_pickPosition.y - stagePoint.y, 0.0f);
  float transformDistance = presets.MaxCardDistance - presets.CardTransformStartDistance;
  float progress = std::clamp((dragHeight - presets.CardTransformStartDistance) / transformDistance, 0.0f, 1.0f);
  Pose pose = _cardsController->PoseAtStagePoint(stagePoint, HeightAboveTable);
  pose.rotation = Mix(pose.rotation, Flat, progress);
  pose.scale *= std::lerp(1.0f, presets.MinimalScaleFactor, progress);
  _dragHolder->SetPose(pose);
  _isOutsideHand = dragHeight >= presets.DragThreshold;
  _hasBeenOutsideHand |= _isOutsideHand;
}

/// Plays the card. If the touch was cancelled or other fingers are down, puts it back in the hand instead, because the
/// player probably didn't want to play it.
void QuarnGameCardsInputController::OnDragEnd(const Pointer& pointer) {
  if (_card && !_isSelectionModeActive && pointer.finger == _fingerId) {
    UpdateTargets();  // the finger may have moved since the last frame
    if (pointer.isCancelled || pointer.fingerCount > 1) {
      ReleaseCard();
    } else {
      TryMakeTurn();
    }
  }
}

bool QuarnGameCardsInputController::IsCardTapped() const {
  switch (_playerStorage->PlayerSave().PlayerInputTapSettings) {
    case data::PlayerInputTapSettings::OneTap:
      return CountTapsWithin(MaxTapSeconds) >= 1;
    case data::PlayerInputTapSettings::DoubleTap:
      return CountTapsWithin(_presets->CardsMovementPresets.DoubleTapDuration) >= 2;
    default:
      return false;
  }
}

std::ptrdiff_t QuarnGameCardsInputController::CountTapsWithin(double seconds) const {
  double now = Loop::Current().GameTime.Now();
  return std::ranges::count_if(_tapTimes, [=](double time) { return now - time <= seconds; });
}

// Available moves.

std::optional<QuarnGameCardsInputController::Role> QuarnGameCardsInputController::GetRole() const {
  const Update& update = _presentedRoom->RoomUpdateData();
  auto* player = update ? update->GetPlayerGameDataById(_room->SelfPlayerId()) : nullptr;
  return player ? std::optional(player->State) : std::nullopt;
}

std::vector<TurnAction> QuarnGameCardsInputController::GetActions(Role role) const {
  const TableCardsZone& table = _cardsController->TableZone();
  if (role == Role::Attacker) {
    return {table.Cards().empty() ? TurnAction::Attack : TurnAction::ThrowIn};
  }
  if (role != Role::Defender) {
    return {};
  }
  if (table.IsTransferSlotShown()) {
    return {TurnAction::Defend, TurnAction::Transfer};
  }
  return {TurnAction::Defend};
}

std::vector<TableSlotTurnAction> QuarnGameCardsInputController::GetTargets(const GameCard& card) const {
  std::optional<Role> role = GetRole();
  if (!role) {
    return {};
  }
  return _cardsController->TableZone().GetSlotsForTurnAction(card, GetActions(*role));
}

void QuarnGameCardsInputController::OnUpdate() {
  if (_card && _card->CurrentZone() != &_cardsController->SelfPlayerZone()) {
    DeselectCard();  // it has left the hand
  }
  if (_card) {
    UpdateTargets();
  }
  HighlightPlayableCards();
}

void QuarnGameCardsInputController::UpdateTargets() {
  _targets = GetTargets(*_card);
  if (_isSelectionModeActive) {
    if (MustChooseSlot()) {
      ShowArrows();  // also at cards that have been added in the meantime
    } else {
      CancelSelectionMode();
    }
    return;
  }
  SetTarget(FindTarget());
  if (_target) {
    _target->slot->SetPlaceHintVisible(GetRole() == Role::Defender && _isOutsideHand);
  }
  // Dragging the card back to the hand also counts as a bad move, because letting go there doesn't play it.
  bool canBePlayedHere = _isOutsideHand && !_targets.empty();
  _card->SetBadMoveHintVisible(_hasBeenOutsideHand && !canBePlayedHere);
}

/// True if the player has to choose between several slots. Attackers never have to, because it doesn't matter where
/// their cards lie.
bool QuarnGameCardsInputController::MustChooseSlot() const {
  return _targets.size() > 1 && GetRole() != Role::Attacker;
}

/// Returns the next free slot for an attacker, and the slot nearest to the finger for a defender.
std::optional<TableSlotTurnAction> QuarnGameCardsInputController::FindTarget() const {
  if (_targets.empty()) {
    return {};
  }
  if (GetRole() == Role::Attacker) {
    return _targets.front();
  }
  auto getDistanceToFinger = [this](const TableSlotTurnAction& target) {
    Point offset = _cardsController->ToStage(target.slot->WorldPose().position) - _fingerPosition;
    return std::hypot(offset.x, offset.y);
  };
  return *std::ranges::min_element(_targets, {}, getDistanceToFinger);
}

void QuarnGameCardsInputController::SetTarget(std::optional<TableSlotTurnAction> target) {
  if (_target && (!target || target->slot != _target->slot)) {
    _target->slot->SetPlaceHintVisible(false);
  }
  _target = target;
}

/// Called every frame, but does nothing unless the game state or the cards have changed.
void QuarnGameCardsInputController::HighlightPlayableCards() {
  SelfPlayerCardsZone& hand = _cardsController->SelfPlayerZone();
  const TableCardsZone& table = _cardsController->TableZone();
  const Update& update = _presentedRoom->RoomUpdateData();
  HighlightedState state{.update = update,
                         .handVersion = hand.Version(),
                         .tableVersion = table.Version(),
                         .isTransferSlotLocked = table.IsTransferSlotLocked(),
                         .hasCardsOfPreviousAttack = table.HasCardsOfPreviousAttack()};
  if (state == _highlightedState) {
    return;
  }
  _highlightedState = state;
  hand.HighlightPlayableCards(
      [&](const GameCard& card) { return !state.hasCardsOfPreviousAttack && !GetTargets(card).empty(); });
  std::vector<data::Card> transferCards;
  if (table.IsTransferSlotShown()) {  // implies that there is an update
    transferCards = GetAvailableCardsForTransfer(*update, _room->SelfPlayerId().value_or(0));
  }
  hand.ShowTransferHints(transferCards);
}

// Making a move.

/// Plays the card if it was dropped on the table or tapped. If a tapped card fits several slots, lets the player choose
/// one first. In all other cases, and if the card can't be played now, returns it to the hand.
void QuarnGameCardsInputController::TryMakeTurn() {
  bool isDroppedOnTable = _isOutsideHand;
  bool isTapped = IsCardTapped();
  bool isReturning = !isDroppedOnTable && !isTapped;
  bool canPlay = !_targets.empty() && !_cardsController->TableZone().HasCardsOfPreviousAttack();
  if (isReturning || !canPlay) {
    LogInfo("Releasing card: available zones: {0} isReturning: {1}", _targets.size(), isReturning);
    ReleaseCard();
    return;
  }
  bool canTap = isTapped && !MustChooseSlot();
  bool isInstantTurn = isDroppedOnTable || canTap;
  LogInfo("Available zones: {0} canTap: {1} instantTurn: {2}", _targets.size(), canTap, isInstantTurn);
  _shouldIgnoreSecondTap = !isDroppedOnTable;
  if (isInstantTurn) {
    MakeTurn(*_target);
  } else {
    EnterSelectionMode();
  }
}

void QuarnGameCardsInputController::MakeTurn(TableSlotTurnAction target) {
  GameCard& card = *_card;
  LogInfo("Make turn: {0} card: {1}", static_cast<int>(target.action), card.GetNode().Name());
  _sounds->Play(SoundType::CardFromHandToTable);
  DeselectCard();
  int moveNumber = card.SetMovePending();
  int downCardCode = target.slot->DownCard ? target.slot->DownCard->Code() : 0;
  if (GetRole() == Role::Defender) {
    _cardsController->TableZone().OnDefenderPlayedCard();  // hides the transfer slot
  }
  _cardsController->TableZone().PlaceCardInSlot(card, *target.slot);
  Start(Send(target.action, &card, moveNumber, downCardCode));
}

/// Sends a move to the server, and undoes it if the server rejects it. Without a response, the timer that
/// SetMovePending has started undoes it.
Task<> QuarnGameCardsInputController::Send(TurnAction action, WeakRef<GameCard> card, int moveNumber,
                                           int downCardCode) {
  int code = card->Code();
  bool isAccepted = false;
  switch (action) {
    case TurnAction::Attack:
      isAccepted = co_await _gameActions->Attack(code);
      break;
    case TurnAction::Defend:
      isAccepted = co_await _gameActions->Defend(downCardCode, code);
      break;
    case TurnAction::Transfer:
      isAccepted = co_await _gameActions->Transfer(code);
      break;
    case TurnAction::ThrowIn:
      isAccepted = co_await _gameActions->ThrowIn(code);
      break;
    default:
      LogError("Unknown turn action: {0}", static_cast<int>(action));
  }
  if (!isAccepted && card) {
    card->RollbackPendingMove(moveNumber);
  }
}

void QuarnGameCardsInputController::ReleaseCard() {
  if (GameCard* card = _card.Get()) {
    DeselectCard();
    card->ReturnToZone(_presets->CardsMovementPresets.CardReturnToZonePreset);
  }
}

void QuarnGameCardsInputController::DeselectCard() {
  _card->SetFollowSpeed(Piece::DefaultFollowSpeed);
  _card->SetBadMoveHintVisible(false);
  _card->SetCardSelected(false);
  _card = {};
  SetTarget({});
}

// Choosing a slot.

void QuarnGameCardsInputController::EnterSelectionMode() {
  LogInfo("Entered selection mode");
  _isSelectionModeActive = true;
  ShowArrows();
  _sounds->Play(SoundType::CardTake);
  _cardsController->SelfPlayerZone().EnterSelectionMode(*_card);
  _card->ReturnToZone(_presets->CardsMovementPresets.ReturnToZoneMovePreset);
  constexpr std::int64_t Immediately = 0;
  _notifications->ScheduleInGameNotification({InGameNotificationType::FirstMove, "ui.game_table.bubble.choose_slot"},
                                             Immediately);
}

void QuarnGameCardsInputController::ShowArrows() {
  for (const TableSlotTurnAction& target : _targets) {
    target.slot->SetArrowHintVisible(true);
  }
}

void QuarnGameCardsInputController::ExitSelectionMode() {
  LogInfo("Exited selection mode");
  _isSelectionModeActive = false;
  for (TableCardsZoneSlot* slot : _cardsController->TableZone().GetSlots()) {
    slot->SetArrowHintVisible(false);
  }
  _cardsController->SelfPlayerZone().ExitSelectionMode();
  _notifications->HideNotifications(InGameNotificationType::FirstMove);
}

void QuarnGameCardsInputController::CancelSelectionMode() {
  if (_isSelectionModeActive) {
    ExitSelectionMode();
    ReleaseCard();
  }
}

/// Returns the topmost card on the table under the finger, or null.
const GameCard* QuarnGameCardsInputController::FindTableCard(Point stagePoint) const {
  const GameCard* topCard = nullptr;
  for (const GameCard* card : _cardsController->TableZone().Cards()) {
    Point localPoint = _cardsController->PointOnPlane(stagePoint, card->WorldPose());
    Point size = card->GetNode().Size();
    bool isUnderFinger = std::abs(localPoint.x) < size.x / 2 && std::abs(localPoint.y) < size.y / 2;
    if (isUnderFinger && (!topCard || card->Order() > topCard->Order())) {
      topCard = card;
    }
  }
  return topCard;
}

/// Returns the slot under the finger, or null. Cards may extend beyond their slots and cover other slots.
TableCardsZoneSlot* QuarnGameCardsInputController::FindSlot(Point stagePoint) const {
  const GameCard* card = FindTableCard(stagePoint);
  return card ? card->GetNode().FindAncestor<TableCardsZoneSlot>()
              : _cardsController->FindAt<TableCardsZoneSlot>(stagePoint);
}

/// Plays the selected card if the player taps a valid slot for it. A tap on any other slot does nothing, and a tap
/// outside the slots cancels the selection.
void QuarnGameCardsInputController::HandleSelectionTap(Point stagePoint) {
  TableCardsZoneSlot* slot = FindSlot(stagePoint);
  auto target = std::ranges::find(_targets, slot, &TableSlotTurnAction::slot);
  if (!slot) {
    CancelSelectionMode();
  } else if (target != _targets.end()) {
    ExitSelectionMode();
    MakeTurn(*target);
  }
}

/// Cancels the selection if an earlier move of the same card has timed out, but is accepted after all.
void QuarnGameCardsInputController::OnCardMove(data::Card card, std::optional<data::Card> /*downCard*/,
                                               std::int64_t /*playerId*/) {
  if (_card && _card->Card() == card) {
    CancelSelectionMode();
  }
}

}  // namespace client
