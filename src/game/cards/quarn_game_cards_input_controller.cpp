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

void QuarnGameCardsInputController::OnCreate() {
  _cards = GetNode().Find<GameCardsController>();
  _processor->CardsActionsHandlers.Add(this);
  _processor->RoomStateActionsHandlers.Add(this);
  _cards->DealtAnew.Add(this, [this] {
    CancelSelectionMode();
    ReleaseCard();
  });
}

// The finger.

/// Takes all fingers, so that it knows how many there are. Where the first half of a double click has played a card, or
/// has asked or told where to put it, the second half does nothing.
bool QuarnGameCardsInputController::OnGrab(const Pointer& pointer) {
  if (pointer.fingers > 1 || (pointer.isAgain && _isTapDone)) {
    return true;
  }
  _isTapDone = _isSelectionModeActive;
  if (_isSelectionModeActive) {
    SelectPlace(pointer.position);
  } else if (GameCard* card = FindOwnCard(pointer.position)) {
    constexpr std::size_t Most = 3;
    _taps.push_back(Loop::Current().GameTime.Now());
    _taps.erase(_taps.begin(), _taps.end() - static_cast<std::ptrdiff_t>(std::min(_taps.size(), Most)));
    _isTaken = false;
    SelectCard(*card, pointer);
  }
  return true;
}

GameCard* QuarnGameCardsInputController::FindOwnCard(Point finger) const {
  GameCard* card = _cards->FindAt<GameCard>(finger);
  return card && (!card->IsFlying() || card->HasStarted()) ? card : nullptr;
}

void QuarnGameCardsInputController::SelectCard(GameCard& card, const Pointer& pointer) {
  constexpr float Quick = 30;
  ReleaseCard();
  LogInfo("Select card {0}", card.GetNode().Name());
  _card = &card;
  _finger = pointer.finger;
  _pickedAt = _tail = pointer.position;
  _isDraggedOutside = _hasDraggedOutsideOnce = false;
  Follow(pointer.position);
  card.Stop();
  card.Join(*_air, {_presets->CardsMovementPresets.CardOffsetFromFinger});
  card.SetQuickness(Quick);
  card.SetCardSelected(true);
}

void QuarnGameCardsInputController::OnDrag(const Pointer& pointer) {
  if (_card && !_isSelectionModeActive && pointer.finger == _finger) {
    LookThroughHand(pointer);
    Follow(pointer.position);
  }
}

/// Who slides along the hand looks for a card. He takes it when he draws it out.
void QuarnGameCardsInputController::LookThroughHand(const Pointer& pointer) {
  constexpr float Tail = 20;         // a mouse moves by single pixels, which have no direction
  constexpr float LongestSlip = 60;  // in a tap
  auto goesUp = [](Point way) { return std::abs(way.x) <= -2 * way.y; };
  Point way = pointer.position - _pickedAt;
  Point lastWay = pointer.position - _tail;
  _tail = pointer.position - lastWay * (Tail / std::max(std::hypot(lastWay.x, lastWay.y), Tail));
  if (!goesUp(way) && std::hypot(way.x, way.y) > LongestSlip) {
    _taps.clear();  // who swipes over a card has not tapped it
  }
  if (_isTaken || std::hypot(way.x, way.y) <= _presets->CardsMovementPresets.SwitchSelectionDragThreshold) {
    return;
  }
  _isTaken = goesUp(way);
  GameCard* card = FindInHand(pointer.position);
  if (!_isTaken && card != _card.Get()) {
    _taps.clear();                   // nor has who leaves it
    if (card && !goesUp(lastWay)) {  // or who draws it out aslant would get its neighbour
      SelectCard(*card, pointer);
    }
  }
}

/// The one that would lie under the finger if nobody held any.
GameCard* QuarnGameCardsInputController::FindInHand(Point finger) const {
  const SelfPlayerCardsZone& hand = _cards->SelfPlayerZone();
  GameCard* found = nullptr;
  hand.ForEachPlace([&](GameCard& card, const Pose& place) {
    Point touched = _cards->Touch(finger, hand.ToSpace() * place) + card.GetNode().Size() * 0.5f;
    bool isUnder = card.GetNode().Area().Contains(touched);
    found = isUnder && (!card.IsFlying() || card.HasStarted()) ? &card : found;
  });
  return found;
}

/// On its way to the table, the card turns flat and shrinks.
void QuarnGameCardsInputController::Follow(Point finger) {
  constexpr float CardHeight = 230;
  const CardsMovementPresets& presets = _presets->CardsMovementPresets;
  _position = finger;
  float way = std::max(_pickedAt.y - finger.y, 0.0f);
  float share = std::clamp(
      (way - presets.CardTransformStartDistance) / (presets.MaxCardDistance - presets.CardTransformStartDistance), 0.0f,
      1.0f);
  Pose pose = _cards->Raise(finger, CardHeight);
  pose.rotation = Mix(pose.rotation, {}, share);
  pose.scale *= std::lerp(1.0f, presets.MinimalScaleFactor, share);
  _air->SetPose(pose);
  _isDraggedOutside = way >= presets.DragThreshold;
  _hasDraggedOutsideOnce |= _isDraggedOutside;
}

/// Where a finger is lost, or others are down, nobody has meant to play.
void QuarnGameCardsInputController::OnDragEnd(const Pointer& pointer) {
  if (_card && !_isSelectionModeActive && pointer.finger == _finger) {
    UpdateTargets();
    if (pointer.isLost || pointer.fingers > 1) {
      ReleaseCard();
    } else {
      TryMakeTurn();
    }
  }
}

bool QuarnGameCardsInputController::IsTapped() const {
  const CardsMovementPresets& presets = _presets->CardsMovementPresets;
  auto count = [this](double seconds) {
    double now = Loop::Current().GameTime.Now();
    return std::ranges::count_if(_taps, [=](double time) { return now - time <= seconds; });
  };
  switch (_playerStorage->Saved().PlayerInputTapSettings) {
    case data::PlayerInputTapSettings::OneTap:
      return count(LongestTap) >= 1;
    case data::PlayerInputTapSettings::DoubleTap:
      return count(presets.DoubleTapDuration) >= 2;
    default:
      return false;
  }
}

// What may be done.

std::optional<QuarnGameCardsInputController::Role> QuarnGameCardsInputController::GetRole() const {
  const Update& update = _presentedRoom->RoomUpdateData();
  auto* player = update ? update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0)) : nullptr;
  return player ? std::optional(player->State) : std::nullopt;
}

std::vector<TurnAction> QuarnGameCardsInputController::GetActions(Role role) const {
  const TableCardsZone& table = _cards->TableZone();
  if (role == Role::Attacker) {
    return {table.Cards().empty() ? TurnAction::Attack : TurnAction::ThrowIn};
  }
  if (role == Role::Defender) {
    return table.IsTransferSlotShown() ? std::vector{TurnAction::Defend, TurnAction::Transfer}
                                       : std::vector{TurnAction::Defend};
  }
  return {};
}

std::vector<TableSlotTurnAction> QuarnGameCardsInputController::GetTargets(const GameCard& card) const {
  std::optional<Role> role = GetRole();
  return role ? _cards->TableZone().GetSlotsForTurnAction(card, GetActions(*role)) : std::vector<TableSlotTurnAction>();
}

void QuarnGameCardsInputController::OnUpdate() {
  if (_card && _card->CurrentZone() != &_cards->SelfPlayerZone()) {
    DeselectCard();  // it has left the hand
  }
  if (_card) {
    UpdateTargets();
  }
  ShowPlayable();
}

void QuarnGameCardsInputController::UpdateTargets() {
  std::optional<Role> role = GetRole();
  _targets = GetTargets(*_card);
  if (_isSelectionModeActive) {
    if (_targets.size() < 2 || role == Role::Attacker) {
      CancelSelectionMode();
    }
    return;
  }
  ChooseTarget(FindTarget());
  if (_target) {
    _target->slot->SetPlaceHintVisible(role == Role::Defender && _isDraggedOutside);
  }
  _card->SetBadMoveHintVisible(_isDraggedOutside ? _targets.empty() : _hasDraggedOutsideOnce);
}

/// Who attacks lays the next card. Who defends means the place that is nearest to the finger.
std::optional<TableSlotTurnAction> QuarnGameCardsInputController::FindTarget() const {
  if (_targets.empty() || GetRole() == Role::Attacker) {
    return _targets.empty() ? std::nullopt : std::optional(_targets.front());
  }
  return *std::ranges::min_element(_targets, {}, [this](const TableSlotTurnAction& target) {
    Point way = _cards->Show(target.slot->ToSpace().position) - _position;
    return std::hypot(way.x, way.y);
  });
}

void QuarnGameCardsInputController::ChooseTarget(std::optional<TableSlotTurnAction> target) {
  if (_target && (!target || target->slot != _target->slot)) {
    _target->slot->SetPlaceHintVisible(false);
  }
  _target = target;
}

/// Is asked in each frame, and answers only when something has changed.
void QuarnGameCardsInputController::ShowPlayable() {
  SelfPlayerCardsZone& hand = _cards->SelfPlayerZone();
  const TableCardsZone& table = _cards->TableZone();
  std::tuple now{static_cast<const void*>(_presentedRoom->RoomUpdateData().get()), hand.Version(), table.Version(),
                 table.IsTransferSlotLocked(), table.HasLastBout()};
  if (std::exchange(_shown, now) != now) {
    hand.ShowPlayable([&](const GameCard& card) { return !table.HasLastBout() && !GetTargets(card).empty(); });
    hand.ShowTransfers(table.IsTransferSlotShown() ? GetAvailableCardsForTransfer(*_presentedRoom->RoomUpdateData(),
                                                                                  _room->SelfPlayerId().value_or(0))
                                                   : std::vector<data::Card>());
  }
}

// What is done.

void QuarnGameCardsInputController::TryMakeTurn() {
  const TableCardsZone& table = _cards->TableZone();
  std::optional<Role> role = GetRole();
  bool isTapped = IsTapped();
  bool isReturning = !isTapped && !_isDraggedOutside;
  if (!role || isReturning || _targets.empty() || table.HasLastBout()) {
    LogInfo("Releasing card: available zones: {0} isReturning: {1}", _targets.size(), isReturning);
    ReleaseCard();
    return;
  }
  bool canTap = isTapped && (_targets.size() == 1 || role == Role::Attacker);
  bool isInstantTurn = canTap || _isDraggedOutside;
  LogInfo("Available zones: {0} canTap: {1} instantTurn: {2}", _targets.size(), canTap, isInstantTurn);
  _isTapDone = !_isDraggedOutside;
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
  int number = card.SetMovePending();
  const GameCard* downCard = target.slot->DownCard;
  int downCode = downCard && downCard->Card() ? AsInt(*downCard->Card()) : 0;
  _cards->TableZone().OnDefenderPlayedCard();
  _cards->TableZone().PlaceCardInSlot(card, *target.slot);
  Start(Send(target.action, &card, number, downCode));
}

/// If the call fails, the card goes back by itself after a while.
Task<> QuarnGameCardsInputController::Send(TurnAction action, Ref<GameCard> card, int moveNumber, int downCard) {
  int code = AsInt(card->Card().value());
  bool isAccepted = false;
  switch (action) {
    case TurnAction::Attack:
      isAccepted = co_await _gameActions->Attack(code);
      break;
    case TurnAction::Defend:
      isAccepted = co_await _gameActions->Defend(downCard, code);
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
    card->RollbackMove(moveNumber);
  }
}

void QuarnGameCardsInputController::ReleaseCard() {
  if (GameCard* card = _card.Get()) {
    DeselectCard();
    card->ReturnToZone(_presets->CardsMovementPresets.CardReturnToZonePreset);
  }
}

void QuarnGameCardsInputController::DeselectCard() {
  _card->SetQuickness(Piece::Calm);
  _card->SetBadMoveHintVisible(false);
  _card->SetCardSelected(false);
  _card = {};
  ChooseTarget({});
}

// The choice of a place.

void QuarnGameCardsInputController::EnterSelectionMode() {
  LogInfo("Entered selection mode");
  _isSelectionModeActive = true;
  for (const TableSlotTurnAction& target : _targets) {
    target.slot->SetArrowHintVisible(true);
  }
  _sounds->Play(SoundType::CardTake);
  _cards->SelfPlayerZone().EnterSelectionMode(*_card);
  _card->ReturnToZone(_presets->CardsMovementPresets.ReturnToZoneMovePreset);
  _notifications->ScheduleInGameNotification({InGameNotificationType::FirstMove, "ui.game_table.bubble.choose_slot"},
                                             0);
}

void QuarnGameCardsInputController::ExitSelectionMode() {
  LogInfo("Exited selection mode");
  _isSelectionModeActive = false;
  for (TableCardsZoneSlot* slot : _cards->TableZone().GetSlots()) {
    slot->SetArrowHintVisible(false);
  }
  _cards->SelfPlayerZone().ExitSelectionMode();
  _notifications->HideNotifications(InGameNotificationType::FirstMove);
}

void QuarnGameCardsInputController::CancelSelectionMode() {
  if (_isSelectionModeActive) {
    ExitSelectionMode();
    ReleaseCard();
  }
}

/// That of the uppermost card on the table under the finger or, beside the cards, the place itself. None if there is
/// none.
TableCardsZoneSlot* QuarnGameCardsInputController::FindSlot(Point finger) const {
  const GameCard* found = nullptr;
  for (const GameCard* card : _cards->TableZone().Cards()) {
    Point place = _cards->Touch(finger, card->ToSpace());
    Point size = card->GetNode().Size();
    bool isUnder = std::abs(place.x) < size.x / 2 && std::abs(place.y) < size.y / 2;
    found = isUnder && (!found || card->Order() > found->Order()) ? card : found;
  }
  return found ? found->GetNode().FindAbove<TableCardsZoneSlot>() : _cards->FindAt<TableCardsZoneSlot>(finger);
}

/// A place that the card can't go to is no reason to put it back.
void QuarnGameCardsInputController::SelectPlace(Point finger) {
  TableCardsZoneSlot* slot = FindSlot(finger);
  auto target = std::ranges::find(_targets, slot, &TableSlotTurnAction::slot);
  if (!slot) {
    CancelSelectionMode();
  } else if (target != _targets.end()) {
    ExitSelectionMode();
    MakeTurn(*target);
  }
}

void QuarnGameCardsInputController::OnCardMove(data::Card card, std::optional<data::Card> /*downCard*/,
                                               std::int64_t /*playerId*/) {
  if (_card && _card->Card() == card) {
    CancelSelectionMode();
  }
}

}  // namespace client
