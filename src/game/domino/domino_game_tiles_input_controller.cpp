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
  _tileController = GetNode().Find<TileController>();
  _boneyardPicker = GetNode().Find<BoneyardPicker>();
  _moveHints = GetNode().Find<TileMoveHints>();
  _processor->TilesActionsHandlers.Add(this);
  _presentedRoom->Updated.Add(this, &DominoGameTilesInputController::OnPresentedRoomDataUpdated);
  _tileController->SelfPlayerZone().TilesUpdated.Add(this, &DominoGameTilesInputController::UpdateHand);
  _tileController->TableZone().MoveAnimationActivityChanged.Add(this, [this] { UpdateHand(); });
  _tileController->TableZone().MovePendingChanged.Add(this, [this] { UpdateHand(); });
  _tileController->TableZone().AreaChanged.Add(this, &DominoGameTilesInputController::UpdateAvailableTurnHints);
  OnPresentedRoomDataUpdated();
}

// Pointer input.

/// Grabs every pointer in order to count the fingers. Ignores the second tap of a double tap if the first one has
/// already been handled.
bool DominoGameTilesInputController::OnGrab(const Pointer& pointer) {
  bool isOtherFingerDown = pointer.fingerCount > 1;
  bool isIgnoredSecondTap = pointer.isDoubleClick && _shouldIgnoreSecondTap;
  if (!isOtherFingerDown && !isIgnoredSecondTap) {
    HandlePress(pointer);
  }
  return true;
}

void DominoGameTilesInputController::HandlePress(const Pointer& pointer) {
  _shouldIgnoreSecondTap = _isSelectionModeActive;  // after a choice, a second tap must not pick up a tile
  PlayerAnyInputBegan.Raise();
  const SelfPlayerTilesZone& hand = _tileController->SelfPlayerZone();
  Tile* tile = _tileController->FindAt<Tile>(pointer.position);
  if (_isSelectionModeActive) {
    PlayerTileInputBegan.Raise();
    HandleSelectionTap(pointer.position);
  } else if (tile && tile->CurrentZone() == &hand && !hand.RevealMode()) {
    PlayerTileInputBegan.Raise();
    StartDrag(*tile, pointer);
  } else if (_tileController->BoneyardZone().Shown()) {
    _boneyardPicker->PickAt(pointer.position);
  } else if (!pointer.isDoubleClick) {  // the second click would close what the first one has opened
    TableTouched.Raise(pointer.position);
  }
}

void DominoGameTilesInputController::StartDrag(Tile& tile, const Pointer& pointer) {
  constexpr float DragSpeed = 30;
  const SelfPlayerTilesZone& hand = _tileController->SelfPlayerZone();
  ReleaseHandTile();
  _tile = &tile;
  _fingerId = pointer.finger;
  _pickTime = Loop::Current().GameTime.Now();
  _pickPosition = _tileController->PointOnPlane(pointer.position, hand.GetPose());
  Vector tilePosition = hand.PoseInRow(tile).position;
  _grabOffset = Point{tilePosition.x, tilePosition.y} - _pickPosition;
  _scrollOffsetAtStart = hand.ScrollOffset();
  _hasScrolledHand = false;
  _hasBeenOutsideHand = false;
  tile.CancelFlight();
  DragTo(pointer.position);  // moves the holder first, so that the tile does not jump with it
  tile.Reparent(*_dragHolder, {});
  tile.SetFollowSpeed(DragSpeed);
  tile.SetSelected(true);
  UpdateAvailableTurnHints();
}

void DominoGameTilesInputController::OnDrag(const Pointer& pointer) {
  if (!_tile) {
    _boneyardPicker->PickAt(pointer.position);  // the finger can slide over several tiles to draw them
  } else if (!_isSelectionModeActive && pointer.finger == _fingerId) {
    DragTo(pointer.position);
  }
}

/// Moves the dragged tile with the finger. On its way to the table, the tile tilts and shrinks to match the tiles
/// there.
void DominoGameTilesInputController::DragTo(Point stagePoint) {
  constexpr float MaxTapProgress = 0.2f;  // small, because the lowest places for a tile are just above the hand
  float heightAboveHand = _tileController->SelfPlayerZone().TopCentre().y - stagePoint.y;
  _isOutsideHand = heightAboveHand >= 0;
  if (_isOutsideHand && !_hasBeenOutsideHand) {
    _hasBeenOutsideHand = true;
    _tileController->SelfPlayerZone().EndScrolling();  // the row may be scrolled beyond its end
  }
  if (!_hasBeenOutsideHand) {
    ScrollHand(stagePoint);
  }
  auto [startHeight, endHeight] = *_tileDragAreaRange;
  float progress = std::clamp((heightAboveHand - startHeight) / (endHeight - startHeight), 0.0f, 1.0f);
  _isTooFarForTap = progress > MaxTapProgress;
  _dragHolder->SetPose(Mix(GetPoseInHand(stagePoint), GetPoseOverTable(stagePoint), progress));
  HighlightNearestHint();
}

void DominoGameTilesInputController::HighlightNearestHint() {
  TileMoveHint* hint = _isOutsideHand ? _moveHints->FindNearest(_dragHolder->GetPose()) : nullptr;
  bool isNewHint = hint && hint != _moveHints->Selected();
  _moveHints->Select(hint);
  if (isNewHint) {
    _sounds->Play(SoundType::DominoOnTileHover);
  }
}

/// Scrolls the hand while the finger slides along it, until the player pulls the tile out.
void DominoGameTilesInputController::ScrollHand(Point stagePoint) {
  constexpr float ScrollSpeed = 60;  // fast enough to keep up with the dragged tile
  SelfPlayerTilesZone& hand = _tileController->SelfPlayerZone();
  float dragDistance = _tileController->PointOnPlane(stagePoint, hand.GetPose()).x - _pickPosition.x;
  if (!_hasScrolledHand && std::abs(dragDistance) >= _scrollThreshold * hand.TileScale()) {
    _hasScrolledHand = true;
    _sounds->Play(SoundType::DominoHandScrollStart);
  }
  hand.ScrollTo(_scrollOffsetAtStart + dragDistance, ScrollSpeed);
}

/// Until the tile first leaves the hand, it can only be lifted out of its row. The higher it is, the more it also
/// follows the finger sideways, so that it doesn't jump to the finger when it leaves the hand.
Pose DominoGameTilesInputController::GetPoseInHand(Point stagePoint) const {
  constexpr float HandEdgeY = 0;  // in the hand's coordinates
  const SelfPlayerTilesZone& hand = _tileController->SelfPlayerZone();
  Point fingerPosition = _tileController->PointOnPlane(stagePoint, hand.GetPose());
  Point dragPosition = fingerPosition + _grabOffset;
  Pose pose = hand.PoseInRow(*_tile);
  if (_hasBeenOutsideHand) {
    pose.position.x = dragPosition.x;
    pose.position.y = dragPosition.y;
  } else {
    float liftProgress = (_pickPosition.y - fingerPosition.y) / (_pickPosition.y - HandEdgeY);
    pose.position.x = std::lerp(pose.position.x, dragPosition.x, std::clamp(liftProgress, 0.0f, 1.0f));
    pose.position.y = std::min(pose.position.y, dragPosition.y);
  }
  return hand.GetPose() * pose;
}

Pose DominoGameTilesInputController::GetPoseOverTable(Point stagePoint) const {
  Pose hoverPlane{{0, 0, _hoverDistance}};
  Point pointAboveFinger = stagePoint - Point{0, _tileOffsetAboveFinger};
  Point position = _tileController->PointOnPlane(pointAboveFinger, hoverPlane);
  Rotation flatWithSameEndOnTop = _tileController->SelfPlayerZone().PoseInRow(*_tile).rotation;
  return {{position.x, position.y, _hoverDistance}, flatWithSameEndOnTop, _tileController->TableZone().TileScale()};
}

/// Drops the tile. If the touch was cancelled or other fingers are down, puts it back in the hand instead, because the
/// player probably didn't want to play it.
void DominoGameTilesInputController::OnDragEnd(const Pointer& pointer) {
  if (_tile && !_isSelectionModeActive && pointer.finger == _fingerId) {
    if (pointer.isCancelled || pointer.fingerCount > 1) {
      ReleaseHandTile();
    } else {
      DropTile();
    }
  }
}

void DominoGameTilesInputController::DropTile() {
  if (_moveHints->IsEmpty()) {
    RejectTile();
    return;
  }
  bool isTap = !_hasScrolledHand && !_isTooFarForTap && Loop::Current().GameTime.Now() - _pickTime <= MaxTapSeconds;
  _shouldIgnoreSecondTap = isTap;
  if (isTap && _moveHints->All().size() > 1) {
    EnterSelectionMode();
  } else if (isTap) {
    MakeTurn(_moveHints->All().front()->ParentTile.Get());
  } else if (_isOutsideHand && _moveHints->Selected()) {
    MakeTurn(_moveHints->Selected()->ParentTile.Get());
  } else {
    ReleaseHandTile();
    return;
  }
  DismissFirstMoveHint();
}

/// Puts the dragged tile back in the hand because it can't be played.
void DominoGameTilesInputController::RejectTile() {
  Tile& tile = *_tile;
  ReleaseHandTile();
  if (!_hasScrolledHand) {  // otherwise, the player didn't want to play the tile
    tile.Shake();
  }
}

/// Records that the player knows how to play a tile, so that the hint for beginners no longer appears.
void DominoGameTilesInputController::DismissFirstMoveHint() {
  if (_playerStorage->PlayerSave().MadeFirstTurn) {
    return;
  }
  _playerStorage->Set(&data::PlayerSave::MadeFirstTurn, true);
  if (_clientSettings) {
    Start(_clientSettings->SaveTutorialProgress());
  }
}

void DominoGameTilesInputController::ReleaseHandTile() {
  if (Tile* tile = _tile.Get()) {
    DeselectTile();
    _tileController->SelfPlayerZone().TryResetTilePosition(*tile);
    UpdateHand();
  }
}

void DominoGameTilesInputController::DeselectTile() {
  _tile->SetFollowSpeed(Piece::DefaultFollowSpeed);
  _tile->SetSelected(false);
  _tile = {};
  _tileController->SelfPlayerZone().EndScrolling();
}

// Available moves.

void DominoGameTilesInputController::OnPresentedRoomDataUpdated() {
  _allowedTiles.Update();
  UpdateAvailableTurnHints();
}

/// Updates the hints after the hand or the table has changed. Also scrolls to a playable tile, but only once per turn,
/// and never while the player is scrolling the hand.
void DominoGameTilesInputController::UpdateHand() {
  SelfPlayerTilesZone& hand = _tileController->SelfPlayerZone();
  bool isTileNoLongerPlayable = _tile && (_tile->CurrentZone() != &hand || hand.RevealMode());
  if (isTileNoLongerPlayable) {
    CancelSelectionMode();  // also puts back a tile that is only being dragged, and calls UpdateHand again
    return;
  }
  UpdateAvailableTurnHints();
  bool isScrollingHand = _tile && !_hasBeenOutsideHand;
  std::vector<Tile*> usableTiles = FindUsableTiles();
  if (!usableTiles.empty() && !_hasShownUsableTileThisTurn && !isScrollingHand) {
    hand.TryScrollToAnyUsableTile(usableTiles);
    _hasShownUsableTileThisTurn = true;
  }
}

bool DominoGameTilesInputController::CanMakeTurn(const Tile& tile) const {
  const TableTilesZone& table = _tileController->TableZone();
  if (table.MovePending() || table.MoveAnimationActive()) {
    return false;
  }
  return _allowedTiles.Contains(tile.Values());
}

bool DominoGameTilesInputController::CanBePlayed(const Tile& tile) const {
  return CanMakeTurn(tile) && _tileController->TableZone().CheckMovePossible(tile);
}

std::vector<Tile*> DominoGameTilesInputController::FindUsableTiles() const {
  std::vector<Tile*> usableTiles;
  std::ranges::copy_if(_tileController->SelfPlayerZone().Tiles(), std::back_inserter(usableTiles),
                       [this](const Tile* tile) { return CanBePlayed(*tile); });
  return usableTiles;
}

void DominoGameTilesInputController::UpdateAvailableTurnHints() {
  bool canPlaySelectedTile = _tile && CanBePlayed(*_tile);
  if (_isSelectionModeActive && !canPlaySelectedTile) {
    CancelSelectionMode();
  }
  _moveHints->Clear();
  if (_tile && CanMakeTurn(*_tile)) {
    _moveHints->Show(*_tile);
    if (_isOutsideHand && !_isSelectionModeActive) {  // OnDrag is not called while the finger rests
      _moveHints->Select(_moveHints->FindNearest(_dragHolder->GetPose()));
    }
  }
  MarkUsableTiles();
}

/// Darkens the tiles that can't be played. Also chooses a playable tile, preferably a visible one, to which the hand
/// points new players.
void DominoGameTilesInputController::MarkUsableTiles() {
  SelfPlayerTilesZone& hand = _tileController->SelfPlayerZone();
  for (Tile* tile : hand.Tiles()) {
    tile->SetUsableAppearance(CanBePlayed(*tile));
  }
  std::vector<Tile*> usableTiles = FindUsableTiles();
  auto visibleTile = std::ranges::find_if(usableTiles, [&](const Tile* tile) { return hand.IsFullyVisible(*tile); });
  bool isAnyVisible = visibleTile != usableTiles.end();
  if (usableTiles.empty()) {  // for example because the turn is over
    _hasShownUsableTileThisTurn = false;
  } else if (isAnyVisible) {
    _hasShownUsableTileThisTurn = true;
  }
  const Tile* hintedTile = nullptr;
  if (!_tile && !usableTiles.empty()) {  // players who hold a tile need no hint
    hintedTile = isAnyVisible ? *visibleTile : usableTiles.front();
  }
  hand.UpdateFirstUsableTile(hintedTile);
}

// Making a move.

void DominoGameTilesInputController::MakeTurn(Tile* parentTile) {
  Tile& tile = *_tile;
  SelfPlayerTilesZone& hand = _tileController->SelfPlayerZone();
  TableTilesZone& table = _tileController->TableZone();
  int parentIndex = parentTile ? table.IndexOf(*parentTile) : -1;
  int moveNumber = table.SetMovePending(parentIndex);  // first, so that the hand offers no other tile meanwhile
  DeselectTile();
  bool isDealingInterrupted = hand.Animating();
  hand.RemoveTile(tile);
  if (isDealingInterrupted) {
    _queue->ResetDelay();  // the next step no longer has to wait for the dealing
    _tileController->RoundAnnouncementCancelled.Raise();
  }
  bool isFinalMove = hand.Tiles().empty();
  table.AddTile(tile, parentIndex, TableTilesZone::TileAdditionAnimationType::FromSelfHand, isFinalMove);
  Start(Send(tile.Values(), parentIndex, moveNumber));
}

/// Sends a move to the server, and undoes it if the server rejects it. Without a response, the timer that
/// SetMovePending has started undoes it.
Task<> DominoGameTilesInputController::Send(data::DominoTileSchema tile, int parentTileIndex, int moveNumber) {
  bool isFirstTile = parentTileIndex < 0;
  bool isAccepted =
      isFirstTile ? co_await _gameActions->Lead(tile) : co_await _gameActions->Attack(tile, parentTileIndex);
  if (!isAccepted) {
    _tileController->TableZone().RollbackPendingMove(moveNumber);
  }
}

// Choosing a place.

void DominoGameTilesInputController::EnterSelectionMode() {
  SelfPlayerTilesZone& hand = _tileController->SelfPlayerZone();
  _isSelectionModeActive = true;
  _moveHints->Select(nullptr);
  hand.EndScrolling();
  hand.EnterSelectionMode(*_tile);
  hand.TryResetTilePosition(*_tile);
  ParentTileSelectionChanged.Raise(/*isActive=*/true, /*isParentSelected=*/false);
}

void DominoGameTilesInputController::ExitSelectionMode(bool isParentSelected) {
  if (_isSelectionModeActive) {
    _isSelectionModeActive = false;
    _tileController->SelfPlayerZone().ExitSelectionMode();
    ParentTileSelectionChanged.Raise(/*isActive=*/false, isParentSelected);
  }
}

void DominoGameTilesInputController::CancelSelectionMode() {
  ExitSelectionMode(/*isParentSelected=*/false);
  ReleaseHandTile();
}

/// Plays the selected tile if the player taps a place for it. Ignores taps on tiles outside the hand. Any other tap
/// cancels the selection.
void DominoGameTilesInputController::HandleSelectionTap(Point stagePoint) {
  if (const TileMoveHint* hint = _moveHints->FindNearFinger(stagePoint)) {
    Tile* parent = hint->ParentTile.Get();
    ExitSelectionMode(/*isParentSelected=*/true);
    MakeTurn(parent);
    return;
  }
  const Tile* touchedTile = _tileController->FindAt<Tile>(stagePoint);
  if (!touchedTile || touchedTile->CurrentZone() == &_tileController->SelfPlayerZone()) {
    CancelSelectionMode();
  }
}

}  // namespace client
