#include "domino_game_tiles_input_controller.h"

#include "boneyard_picker.h"
#include "game/table/tap.h"
#include "room/delayable_action_queue.h"
#include "room/domino_game_actions.h"
#include "services/saves/client_settings_service.h"
#include "services/saves/player_storage_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "tile_controller.h"

namespace client {

void DominoGameTilesInputController::OnCreate() {
  _tiles = GetNode().Find<TileController>();
  _boneyardPicker = GetNode().Find<BoneyardPicker>();
  _moveHints = GetNode().Find<TileMoveHints>();
  _processor->TilesActionsHandlers.Add(this);
  _presentedRoom->Updated.Add(this, &DominoGameTilesInputController::OnPresentedRoomDataUpdated);
  _tiles->SelfPlayerZone().TilesUpdated.Add(this, &DominoGameTilesInputController::ReviewHand);
  _tiles->TableZone().MoveAnimationActivityChanged.Add(this, [this] { ReviewHand(); });
  _tiles->TableZone().MovePendingChanged.Add(this, [this] { ReviewHand(); });
  _tiles->TableZone().PlaceChanged.Add(this, &DominoGameTilesInputController::UpdateAvailableTurnHints);
  OnPresentedRoomDataUpdated();
}

// The finger.

/// Takes all fingers, so that it knows how many there are. Where the first half of a double click has played a tile, or
/// has asked or told where to put it, the second half does nothing.
bool DominoGameTilesInputController::OnGrab(const Pointer& pointer) {
  if (pointer.fingers > 1 || (pointer.isAgain && _isTapDone)) {
    return true;
  }
  _isTapDone = _isSelectionModeActive;
  PlayerAnyInputBegan.Raise();
  const SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  Tile* tile = _tiles->FindAt<Tile>(pointer.position);
  if (_isSelectionModeActive) {
    PlayerTileInputBegan.Raise();
    SelectPlace(pointer.position);
  } else if (tile && tile->CurrentZone() == &hand && !hand.RevealMode()) {
    PlayerTileInputBegan.Raise();
    SelectTile(*tile, pointer);
  } else if (_tiles->BoneyardZone().Shown()) {
    _boneyardPicker->PickAt(pointer.position);
  } else if (!pointer.isAgain) {
    TableTouched.Raise(pointer.position);
  }
  return true;
}

void DominoGameTilesInputController::SelectTile(Tile& tile, const Pointer& pointer) {
  constexpr float Quick = 30;
  const SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  ReleaseHandTile();
  _tile = &tile;
  _finger = pointer.finger;
  _pickedAt = Loop::Current().GameTime.Now();
  _pickedFrom = _tiles->Touch(pointer.position, hand.GetPose());
  Vector place = hand.PlaceOf(tile).position;
  _grip = Point{place.x, place.y} - _pickedFrom;
  _scrollOffsetAtStart = hand.ScrollOffset();
  _preventsTap = _isDraggedOutside = _hasDraggedOutsideOnce = false;
  tile.Stop();
  Follow(pointer.position);
  tile.Join(*_air, {});
  tile.SetQuickness(Quick);
  tile.SetSelected(true);
  UpdateAvailableTurnHints();
}

void DominoGameTilesInputController::OnDrag(const Pointer& pointer) {
  if (!_tile) {
    _boneyardPicker->PickAt(pointer.position);
  } else if (!_isSelectionModeActive && pointer.finger == _finger) {
    Follow(pointer.position);
  }
}

/// On its way to the table, the tile lies down and becomes as small as those that lie there.
void DominoGameTilesInputController::Follow(Point finger) {
  float above = _tiles->SelfPlayerZone().Top().y - finger.y;
  _isDraggedOutside = above >= 0;
  if (_isDraggedOutside && !std::exchange(_hasDraggedOutsideOnce, true)) {
    _tiles->SelfPlayerZone().EndScrolling();  // the row does not stay beside its place
  }
  if (!_hasDraggedOutsideOnce) {
    ScrollHand(finger);
  }
  Point range = _tileDragAreaRange;
  float share = std::clamp((above - range.x) / (range.y - range.x), 0.0f, 1.0f);
  _air->SetPose(Mix(GetPoseInHand(finger), GetPoseOverTable(finger), share));
  const TileMoveHint* before = _moveHints->Selected();
  _moveHints->Select(_isDraggedOutside ? _moveHints->FindNearest(_air->GetPose()) : nullptr);
  if (_moveHints->Selected() && _moveHints->Selected() != before) {
    _sounds->Play(SoundType::DominoOnTileHover);
  }
}

/// Who slides along the hand scrolls it, until he draws the tile out.
void DominoGameTilesInputController::ScrollHand(Point finger) {
  constexpr float Quick = 60;  // the row keeps up with the tile that the finger has
  SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  float way = _tiles->Touch(finger, hand.GetPose()).x - _pickedFrom.x;
  if (!_preventsTap && std::abs(way) >= _tapPreventionThreshold * hand.TileScale()) {
    _preventsTap = true;
    _sounds->Play(SoundType::DominoHandScrollStart);
  }
  hand.ScrollTo(_scrollOffsetAtStart + way, Quick);
}

/// The tile keeps its place in the row, and can only be pulled up, until it has been drawn out. On its way up it comes
/// under the finger, lest it jump there in the end.
Pose DominoGameTilesInputController::GetPoseInHand(Point finger) const {
  const SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  Point place = _tiles->Touch(finger, hand.GetPose()) + _grip;
  Pose pose = hand.PlaceOf(*_tile);
  if (_hasDraggedOutsideOnce) {
    pose.position.x = place.x;
    pose.position.y = place.y;
  } else {
    float share = std::clamp((pose.position.y - place.y) / _pickedFrom.y, 0.0f, 1.0f);
    pose.position.x = std::lerp(pose.position.x, place.x, share);
    pose.position.y = std::min(place.y, pose.position.y);
  }
  return hand.GetPose() * pose;
}

Pose DominoGameTilesInputController::GetPoseOverTable(Point finger) const {
  Pose plane{{0, 0, _hoverDistance}};
  Point place = _tiles->Touch(finger - Point{0, _tileAboveFinger}, plane);
  return {{place.x, place.y, _hoverDistance},
          _tiles->SelfPlayerZone().PlaceOf(*_tile).rotation,
          _tiles->TableZone().TileScale()};
}

/// Where a finger is lost, or others are down, nobody has meant to play.
void DominoGameTilesInputController::OnDragEnd(const Pointer& pointer) {
  if (_tile && !_isSelectionModeActive && pointer.finger == _finger) {
    if (pointer.isLost || pointer.fingers > 1) {
      ReleaseHandTile();
    } else {
      Drop();
    }
  }
}

void DominoGameTilesInputController::Drop() {
  bool isTap = !_preventsTap && Loop::Current().GameTime.Now() - _pickedAt <= LongestTap;
  _isTapDone = isTap && !_moveHints->IsEmpty();
  if (_moveHints->IsEmpty()) {
    Tile& tile = *_tile;
    ReleaseHandTile();
    if (!_preventsTap) {
      tile.ShakeHead();
    }
  } else if (isTap && _moveHints->All().size() > 1) {
    EnterSelectionMode();
    OnFirstTurnMade();
  } else if (isTap || (_isDraggedOutside && _moveHints->Selected())) {
    MakeTurn((isTap ? _moveHints->All().front() : _moveHints->Selected())->ParentTile.Get());
    OnFirstTurnMade();
  } else {
    ReleaseHandTile();
  }
}

void DominoGameTilesInputController::OnFirstTurnMade() {
  _playerStorage->Set(&data::PlayerSave::MadeFirstTurn, true);
  if (_clientSettings) {
    Start(_clientSettings->SaveTutorialProgress());
  }
}

void DominoGameTilesInputController::ReleaseHandTile() {
  if (Tile* tile = _tile.Get()) {
    DeselectTile();
    _tiles->SelfPlayerZone().TryResetTilePosition(*tile);
    ReviewHand();
  }
}

void DominoGameTilesInputController::DeselectTile() {
  _tile->SetQuickness(Piece::Calm);
  _tile->SetSelected(false);
  _tile = {};
  _tiles->SelfPlayerZone().EndScrolling();
}

// What may be done.

void DominoGameTilesInputController::OnPresentedRoomDataUpdated() {
  _allowedTiles.Update();
  UpdateAvailableTurnHints();
}

/// The tile under the finger may be gone, and others may fit than before. One of these is to be seen, unless the finger
/// moves the row, but once in a turn, as the player may want to look at the others.
void DominoGameTilesInputController::ReviewHand() {
  SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  if (_tile && (_tile->CurrentZone() != &hand || hand.RevealMode())) {
    return CancelSelectionMode();  // which comes back here
  }
  UpdateAvailableTurnHints();
  std::vector<Tile*> usable;
  std::ranges::copy_if(hand.Tiles(), std::back_inserter(usable),
                       [this](const Tile* tile) { return CanBePlayed(*tile); });
  if ((!_tile || _hasDraggedOutsideOnce) && !std::exchange(_isUsableShown, !usable.empty())) {
    hand.TryScrollToAnyUsableTile(usable);
  }
}

bool DominoGameTilesInputController::CanMakeTurn(const Tile& tile) const {
  const TableTilesZone& table = _tiles->TableZone();
  if (table.MovePending() || table.MoveAnimationActive()) {
    return false;
  }
  return _allowedTiles.Contain(tile.Values());
}

bool DominoGameTilesInputController::CanBePlayed(const Tile& tile) const {
  return CanMakeTurn(tile) && _tiles->TableZone().CheckMovePossible(tile);
}

void DominoGameTilesInputController::UpdateAvailableTurnHints() {
  SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  _moveHints->Clear();
  if (_tile && CanMakeTurn(*_tile)) {
    _moveHints->Show(*_tile);
    if (_isDraggedOutside && !_isSelectionModeActive) {  // the finger may keep still
      _moveHints->Select(_moveHints->FindNearest(_air->GetPose()));
    }
  }
  if (_isSelectionModeActive && _moveHints->IsEmpty()) {
    CancelSelectionMode();
    return;
  }
  const Tile* first = nullptr;
  for (Tile* tile : hand.Tiles()) {
    bool isUsable = CanBePlayed(*tile);
    tile->SetUsableAppearance(isUsable);
    if (isUsable && (!first || (!hand.IsSeen(*first) && hand.IsSeen(*tile)))) {
      first = tile;
    }
  }
  _isUsableShown = first && (_isUsableShown || hand.IsSeen(*first));
  hand.UpdateFirstUsableTile(_tile ? nullptr : first);
}

// What is done.

void DominoGameTilesInputController::MakeTurn(Tile* parentTile) {
  Tile& tile = *_tile;
  SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  TableTilesZone& table = _tiles->TableZone();
  int parentIndex = parentTile ? table.IndexOf(*parentTile) : -1;
  int moveNumber = table.SetMovePending(parentIndex);
  DeselectTile();
  if (hand.RemoveTile(tile)) {  // the round may go on, though it was still being dealt
    _queue->ResetDelay();
    _tiles->RoundAnnouncementCancelled.Raise();
  }
  table.AddTile(tile, parentIndex, TableTilesZone::TileAdditionAnimationType::FromSelfHand, hand.Tiles().empty());
  Start(Send(tile.Values(), parentIndex, moveNumber));
}

/// If the call fails, the tile comes back by itself after a while.
Task<> DominoGameTilesInputController::Send(data::DominoTileSchema tile, int parentTileIndex, int moveNumber) {
  bool isAccepted =
      parentTileIndex < 0 ? co_await _gameActions->Lead(tile) : co_await _gameActions->Attack(tile, parentTileIndex);
  if (!isAccepted) {
    _tiles->TableZone().RollbackPendingMove(moveNumber);
  }
}

// The choice of a place.

void DominoGameTilesInputController::EnterSelectionMode() {
  SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  _isSelectionModeActive = true;
  _moveHints->Select(nullptr);
  hand.EndScrolling();
  hand.EnterSelectionMode(*_tile);
  hand.TryResetTilePosition(*_tile);
  ParentTileSelectionChanged.Raise(true, false);
}

void DominoGameTilesInputController::ExitSelectionMode(bool isParentSelected) {
  if (std::exchange(_isSelectionModeActive, false)) {
    _tiles->SelfPlayerZone().ExitSelectionMode();
    ParentTileSelectionChanged.Raise(false, isParentSelected);
  }
}

void DominoGameTilesInputController::CancelSelectionMode() {
  ExitSelectionMode(false);
  ReleaseHandTile();
}

/// Another tile on the table is no reason to put this one back.
void DominoGameTilesInputController::SelectPlace(Point finger) {
  const Tile* other = _tiles->FindAt<Tile>(finger);
  if (const TileMoveHint* hint = _moveHints->FindNear(finger)) {
    Tile* parent = hint->ParentTile.Get();
    ExitSelectionMode(true);
    MakeTurn(parent);
  } else if (!other || other->CurrentZone() == &_tiles->SelfPlayerZone()) {
    CancelSelectionMode();
  }
}

}  // namespace client
