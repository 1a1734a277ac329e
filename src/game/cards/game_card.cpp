/*
 * Moves a card between zones while tracking the zone it belongs to, the zone that counts it as
 * displayed, and a timer for moves that await confirmation. MoveCard changes the first at once and
 * leaves the second to the callbacks of the flight. Confirming a move only stops the timer,
 * whereas a rejection or timeout also calls RemoveUnconfirmedCard on the current zone. Hints are
 * stored as flags, from which UpdateHints works out what is visible.
 */
#include "game_card.h"

#include "cards_zone.h"
#include "quarn_presets_service.h"

namespace client {

void GameCard::SetCard(data::Card card) {
  // ClearCard empties `_card`, so setting the same value again afterwards still updates the face.
  if (_card != card) {
    _card = card;
    GetNode().SetName("GameCard [" + ToText(card) + "]");
    UpdateCardVisual();
  }
}

void GameCard::ClearCard(Sprite back) {
  _card.reset();  // the face keeps its old value, but unknown cards lie face down
  GetNode().SetName("GameCard []");
  _backPicture->SetPicture(std::move(back));
}

void GameCard::UpdateCardVisual() {
  if (_card) {
    _drawer->SetValue(*_card);
  }
}

void GameCard::MoveCard(CardsZone& zone, const CardMove& move) {
  // Must be chosen before the card changes zones, because the choice depends on the zone and
  // position it is leaving.
  const MovementPreset& preset = move.preset ? *move.preset : ChoosePreset(zone);
  CardsZone* previousZone = _currentZone;
  _lastMoveDescription =
      std::string(previousZone ? previousZone->GetNode().Name() : "") + " -> " + zone.GetNode().Name();
  if (previousZone) {
    previousZone->RemoveCard(*this);
  }
  _currentZone = &zone;
  zone.AddCard(*this, move.makeRoomDelay);
  CardsZoneType type = zone.ZoneType();
  GetNode().SetTouchable(type == CardsZoneType::SelfPlayerHand);
  SetShadowShown(type != CardsZoneType::PlayerHand && type != CardsZoneType::Deck);
  FlyToCurrentZone(previousZone, preset, move.delay);
  if (move.immediate) {
    Settle();
  }
}

// From deck to hand, the deck's count drops by 1 when the flight starts, and the hand's rises by 1
// on landing.
void GameCard::FlyToCurrentZone(CardsZone* previousZone, const MovementPreset& preset, float delay) {
  CountAsDisplayedIn(previousZone);  // until the flight starts
  Flight flight = preset.ToFlight(delay);
  flight.onStart = [this] { CountAsDisplayedIn(nullptr); };
  flight.onLanding = [this] { CountAsDisplayedIn(_currentZone); };
  Fly(std::move(flight));
}

const MovementPreset& GameCard::ChoosePreset(const CardsZone& target) const {
  const client::CardsMovementPresets& presets = _presets->CardsMovementPresets;
  CardsZoneType from = _currentZone ? _currentZone->ZoneType() : CardsZoneType::None;
  if (from == CardsZoneType::SelfPlayerHand && target.ZoneType() == CardsZoneType::Table) {
    // Converts the card's position to the hand's own space, where y is negative above the fan.
    // With a threshold of 100, y = -120 is a height of 120 and selects "FromAboveFan".
    Pose spaceToHand = _currentZone->WorldPose().Inverse();
    Vector positionInHand = spaceToHand(WorldPose().position);
    float heightAboveFan = -positionInHand.y;
    return presets.GetPresetByTag(heightAboveFan < presets.MinCardPositionYAboveFan ? "FromFan" : "FromAboveFan");
  }
  return presets.GetPreset(from, target.ZoneType());
}

void GameCard::ReturnToZone(const MovementPreset& preset) {
  // Sets the target pose, so it has to precede the flight.
  _currentZone->PlaceCard(*this);
  Fly(preset.ToFlight(0));
}

void GameCard::CountAsDisplayedIn(CardsZone* zone) {
  CardsZone* previousZone = std::exchange(_zoneShowingCard, zone);
  if (previousZone == zone) {
    return;
  }
  if (previousZone) {
    previousZone->ChangeDisplayedCardCount(-1);
  }
  if (zone) {
    zone->ChangeDisplayedCardCount(1);
  }
}

void GameCard::DestroyCard() {
  // The timer's callback uses this card, so it must not outlive it.
  CancelMovePending();
  // The zone that counts the card can differ from `_currentZone` if a flight hasn't started yet.
  CountAsDisplayedIn(nullptr);
  if (_currentZone) {
    _currentZone->RemoveCard(*this);
  }
  Destroy();
}

int GameCard::SetMovePending() {
  if (MovePending()) {
    LogError("SetMovePending: MovePending is already true ({0})", DebugData());
    CancelMovePending();
  }
  float maxSeconds = _presets->CardsMovementPresets.PendingMoveMaxDuration;
  _pendingMoveTimer = Play().Wait(maxSeconds).Then([this] { RollbackPendingMove(); });
  // If move 3 times out and the card is played again as move 4, a late rejection of move 3 no
  // longer matches.
  return ++_lastMoveNumber;
}

void GameCard::ResetMovePending(bool isConfirmed) {
  // Stopped first, so that the move no longer counts as pending when the zone reacts.
  CancelMovePending();
  if (!isConfirmed) {
    _currentZone->RemoveUnconfirmedCard(*this);
  }
}

/// Ignores a response that arrives after the move has timed out, even if the card has been played again since.
void GameCard::RollbackPendingMove(int number) {
  if (MovePending() && number == _lastMoveNumber) {
    RollbackPendingMove();
  }
}

void GameCard::SetTransferHintVisible(bool isVisible) {
  _hasTransferHint = isVisible;
  UpdateHints();
}

void GameCard::SetTrumpHintVisible(bool isVisible) {
  _hasTrumpHint = isVisible;
  UpdateHints();
}

void GameCard::SetBadMoveHintVisible(bool isVisible) {
  _hasBadMoveHint = isVisible;
  UpdateHints();
}

void GameCard::SetCardSelected(bool isSelected) {
  _isSelected = isSelected;
  UpdateHints();
}

void GameCard::OnRemovedFromZone() {
  // Sets the flags directly instead of through the setters, so that the hints are updated just
  // once.
  _hasTransferHint = false;
  _hasTrumpHint = false;
  _hasBadMoveHint = false;
  _isSelected = false;
  SetSelectionModeDimVisible(false);
  UpdateHints();
}

// Selecting a card hides the transfer and trump hints but keeps their flags, so they reappear when
// it is deselected.
void GameCard::UpdateHints() {
  _hints->Set("Transfer", _hasTransferHint && !_isSelected);
  _hints->Set("Trump", _hasTrumpHint && !_isSelected);
  _hints->Set("BadMove", _hasBadMoveHint && _isSelected);
}

std::string GameCard::DebugData() const { return (_card ? ToText(*_card) : "<None>") + ", " + _lastMoveDescription; }

}  // namespace client
