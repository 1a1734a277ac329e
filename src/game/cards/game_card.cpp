#include "game_card.h"

#include "cards_zone.h"
#include "quarn_presets_service.h"

namespace client {

void GameCard::SetCard(data::Card card) {
  if (_card != card) {
    _card = card;
    GetNode().SetName("GameCard [" + ToText(card) + "]");
    UpdateCardVisual();
  }
}

void GameCard::ClearCard(Sprite back) {
  _card.reset();
  GetNode().SetName("GameCard []");
  _backPicture->SetPicture(std::move(back));
}

void GameCard::UpdateCardVisual() {
  if (_card) {
    _drawer->SetValue(*_card);
  }
}

void GameCard::MoveCard(CardsZone& zone, const CardMove& move) {
  const MovementPreset& preset = move.preset ? *move.preset : PresetFor(zone);
  _lastMoveDescription =
      std::string(_currentZone ? _currentZone->GetNode().Name() : "") + " -> " + zone.GetNode().Name();
  SetDisplayedZone(_currentZone);
  if (_currentZone) {
    _currentZone->RemoveCard(*this);
  }
  _currentZone = &zone;
  zone.AddCard(*this, move.slotDelay);
  CardsZoneType type = zone.ZoneType();
  GetNode().SetTouchable(type == CardsZoneType::SelfPlayerHand);
  SetShadowShown(type != CardsZoneType::PlayerHand && type != CardsZoneType::Deck);
  Flight flight = preset.ToFlight(move.delay);
  flight.onStart = [this] { SetDisplayedZone(nullptr); };
  flight.onLanding = [this] { SetDisplayedZone(_currentZone); };
  Fly(std::move(flight));
  if (move.immediate) {
    Settle();
  }
}

const MovementPreset& GameCard::PresetFor(const CardsZone& target) const {
  const client::CardsMovementPresets& presets = _presets->CardsMovementPresets;
  CardsZoneType from = _currentZone ? _currentZone->ZoneType() : CardsZoneType::None;
  if (from == CardsZoneType::SelfPlayerHand && target.ZoneType() == CardsZoneType::Table) {
    float heightAboveFan = -_currentZone->PoseInSpace().Inverse()(PoseInSpace().position).y;
    return presets.GetPresetByTag(heightAboveFan < presets.MinCardPositionYAboveFan ? "FromFan" : "FromAboveFan");
  }
  return presets.GetPreset(from, target.ZoneType());
}

void GameCard::ReturnToZone(const MovementPreset& preset) {
  _currentZone->PlaceCard(*this);
  Fly(preset.ToFlight(0));
}

void GameCard::SetDisplayedZone(CardsZone* zone) {
  if (CardsZone* previousZone = std::exchange(_displayedZone, zone); previousZone != zone) {
    if (previousZone) {
      previousZone->ChangeDisplayedCardCount(-1);
    }
    if (zone) {
      zone->ChangeDisplayedCardCount(1);
    }
  }
}

void GameCard::DestroyCard() {
  CancelMovePending();
  SetDisplayedZone(nullptr);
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
  _pendingTimeout = Play();
  _pendingTimeout.Wait(_presets->CardsMovementPresets.PendingMoveMaxDuration).Then([this] { ResetMovePending(false); });
  return ++_lastMoveNumber;
}

void GameCard::ResetMovePending(bool isConfirmed) {
  CancelMovePending();
  if (!isConfirmed) {
    _currentZone->RemoveUnconfirmedCard(*this);
  }
}

void GameCard::RollbackMove(int number) {
  if (MovePending() && number == _lastMoveNumber) {
    ResetMovePending(false);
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
  _hasTransferHint = _hasTrumpHint = _hasBadMoveHint = _isSelected = false;
  SetSelectionModeDimVisible(false);
  UpdateHints();
}

void GameCard::UpdateHints() {
  _hints->Set("Transfer", _hasTransferHint && !_isSelected);
  _hints->Set("Trump", _hasTrumpHint && !_isSelected);
  _hints->Set("BadMove", _hasBadMoveHint && _isSelected);
}

std::string GameCard::DebugData() const { return (_card ? ToText(*_card) : "<None>") + ", " + _lastMoveDescription; }

}  // namespace client
