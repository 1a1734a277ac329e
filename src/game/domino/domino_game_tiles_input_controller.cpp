#include "domino_game_tiles_input_controller.h"

#include "room/delayable_action_queue.h"
#include "room/domino_game_actions.h"
#include "services/configs/client_settings_service.h"
#include "services/saves/player_storage_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "tile_controller.h"

namespace client {

using ConnectionId = data::DominoTileConnectionId;

void DominoGameTilesInputController::OnCreate() {
  _tiles = GetNode().Find<TileController>();
  _processor->TilesActionsHandlers.Add(this);
  _presentedRoom->Updated.Add(this, &DominoGameTilesInputController::OnPresentedRoomDataUpdated);
  _tiles->SelfPlayerZone().TilesUpdated.Add(this, &DominoGameTilesInputController::OnHandUpdated);
  _tiles->TableZone().MoveAnimationActivityChanged.Add(this, [this] { UpdateAvailableTurnHints(); });
  _tiles->TableZone().MovePendingChanged.Add(this, [this] { UpdateAvailableTurnHints(); });
  OnPresentedRoomDataUpdated();
}

// The finger.

/// Takes all fingers, so that it knows how many there are.
bool DominoGameTilesInputController::OnGrab(const Pointer& pointer) {
  if (pointer.fingers > 1) {
    return true;
  }
  PlayerAnyInputBegan.Raise();
  Tile* tile = _tiles->FindAt<Tile>(pointer.position);
  if (_tiles->SelfPlayerZone().RevealMode()) {
    return true;
  }
  if (_isSelectionModeActive) {
    PlayerTileInputBegan.Raise();
    SelectPlace(pointer.position);
  } else if (tile && tile->CurrentZone() == &_tiles->SelfPlayerZone()) {
    PlayerTileInputBegan.Raise();
    SelectTile(*tile, pointer);
  } else if (_tiles->BoneyardZone().Shown()) {
    SelectBoneyardTile(pointer.position);
  } else {
    TableTouched.Raise(pointer.position);
  }
  return true;
}

void DominoGameTilesInputController::SelectTile(Tile& tile, const Pointer& pointer) {
  constexpr float quick = 30;
  const SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  ReleaseHandTile();
  _tile = &tile;
  _finger = pointer.finger;
  _pickedAt = Loop::Current().GameTime.Now();
  _pickedFrom = _tiles->Touch(pointer.position, hand.GetPose());
  const Vector place = hand.PlaceOf(tile).position;
  _grip = Point{place.x, place.y} - _pickedFrom;
  _scrollOffsetAtStart = hand.ScrollOffset();
  _preventsTap = _isDraggedOutside = _hasDraggedOutsideOnce = false;
  tile.Stop();
  Follow(pointer.position);
  tile.Join(*_air, {});
  tile.SetQuickness(quick);
  tile.SetSelected(true);
  UpdateAvailableTurnHints();
}

void DominoGameTilesInputController::OnDrag(const Pointer& pointer) {
  if (!_tile) {
    SelectBoneyardTile(pointer.position);
  } else if (!_isSelectionModeActive && pointer.finger == _finger) {
    Follow(pointer.position);
  }
}

/// On its way to the table, the tile lies down and becomes as small as those that lie there.
void DominoGameTilesInputController::Follow(Point finger) {
  const float above = _tiles->SelfPlayerZone().Top().y - finger.y;
  _isDraggedOutside = above >= 0;
  if (_isDraggedOutside && !std::exchange(_hasDraggedOutsideOnce, true)) {
    _tiles->SelfPlayerZone().EndScrolling();  // the row does not stay beside its place
  }
  const Point range = _tileDragAreaRange;
  const float share = std::clamp((above - range.x) / (range.y - range.x), 0.0f, 1.0f);
  _air->SetPose(Mix(GetPoseInHand(finger), GetPoseOverTable(finger), share));
  TileMoveHint* nearest = nullptr;
  if (_isDraggedOutside && !_moveHints.empty()) {
    nearest = *std::ranges::min_element(_moveHints, {}, [&](const TileMoveHint* hint) {
      Point way = _tiles->Show(hint->ToSpace().position) - _tiles->Show(_air->GetPose().position);
      return std::hypot(way.x, way.y);
    });
  }
  SelectMoveHint(nearest);
}

/// Who slides along the hand scrolls it, until he draws the tile out.
Pose DominoGameTilesInputController::GetPoseInHand(Point finger) {
  SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  const Point place = _tiles->Touch(finger, hand.GetPose());
  if (!_hasDraggedOutsideOnce) {
    float way = place.x - _pickedFrom.x;
    if (!_preventsTap && std::abs(way) >= _tapPreventionThreshold * hand.TileScale()) {
      _preventsTap = true;
      _sounds->Play(SoundType::DominoHandScrollStart);
    }
    hand.ScrollTo(_scrollOffsetAtStart + way);
  }
  Pose pose = hand.PlaceOf(*_tile);
  pose.position.y = std::min(place.y + _grip.y, pose.position.y);
  if (_hasDraggedOutsideOnce) {
    pose.position.x = place.x + _grip.x;
    pose.position.y = place.y + _grip.y;
  }
  return hand.GetPose() * pose;
}

Pose DominoGameTilesInputController::GetPoseOverTable(Point finger) const {
  const Pose plane{{0, 0, _hoverDistance}};
  const Point place = _tiles->Touch(finger - Point{0, _tileAboveFinger}, plane);
  const data::DominoTileSchema& values = _tile->Values();
  return {{place.x, place.y, _hoverDistance},
          Rotation::Around({0, 0, 1}, values.FirstEnd < values.SecondEnd ? 90.0f : -90.0f),
          _tiles->TableZone().TileScale()};
}

void DominoGameTilesInputController::SelectMoveHint(TileMoveHint* hint) {
  if (TileMoveHint* before = std::exchange(_selectedMoveHint, hint); before != hint) {
    if (before) {
      before->SetHighlighted(false);
    }
    if (hint) {
      hint->SetHighlighted(true);
    }
  }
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
  constexpr double longestTap = 0.2;
  const bool isTap = !_preventsTap && Loop::Current().GameTime.Now() - _pickedAt <= longestTap;
  if (_moveHints.empty()) {
    Tile& tile = *_tile;
    ReleaseHandTile();
    if (!_preventsTap) {
      tile.ShakeHead();
    }
  } else if (isTap && _moveHints.size() > 1) {
    EnterSelectionMode();
    OnFirstTurnMade();
  } else if (isTap || (_isDraggedOutside && _selectedMoveHint)) {
    MakeTurn((isTap ? _moveHints.front() : _selectedMoveHint)->ParentTile.Get());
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
    UpdateAvailableTurnHints();
  }
}

void DominoGameTilesInputController::DeselectTile() {
  _tile->SetQuickness(Piece::Calm);
  _tile->SetSelected(false);
  _tile = {};
  _tiles->SelfPlayerZone().EndScrolling();
}

// What may be done.

void DominoGameTilesInputController::OnPostTilesAction() {
  SendPicks();
  UpdateAvailableTurnHints();
}

void DominoGameTilesInputController::OnPresentedRoomDataUpdated() {
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  const data::DominoRoomPlayerGameData* player =
      update && update->GameData ? update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0)) : nullptr;
  _selfPlayerState = player ? player->State : PlayerState::None;
  _possibleLeadTiles.clear();
  if (player && player->Hand && _selfPlayerState == PlayerState::Leader) {
    std::ranges::copy_if(*player->Hand, std::back_inserter(_possibleLeadTiles),
                         [](const data::DominoTileSchema& tile) { return tile.CanBeLeadTile.value_or(false); });
  }
  UpdateAvailableTurnHints();
}

/// The tile under the finger may be gone.
void DominoGameTilesInputController::OnHandUpdated() {
  SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  if (_tile && (_tile->CurrentZone() != &hand || hand.RevealMode())) {
    ExitSelectionMode(false);
    ReleaseHandTile();
  }
  UpdateAvailableTurnHints();
  std::vector<Tile*> usable;
  std::ranges::copy_if(hand.Tiles(), std::back_inserter(usable),
                       [this](const Tile* tile) { return CanBePlayed(*tile); });
  if (!_tile) {
    hand.TryScrollToAnyUsableTile(usable);
  }
}

bool DominoGameTilesInputController::CanMakeTurn(const Tile& tile) const {
  const TableTilesZone& table = _tiles->TableZone();
  if (table.MovePending() || table.MoveAnimationActive()) {
    return false;
  }
  return _selfPlayerState == PlayerState::Attacker ||
         (_selfPlayerState == PlayerState::Leader &&
          std::ranges::find(_possibleLeadTiles, tile.Values()) != _possibleLeadTiles.end());
}

bool DominoGameTilesInputController::CanBePlayed(const Tile& tile) const {
  return CanMakeTurn(tile) && _tiles->TableZone().CheckMovePossible(tile);
}

void DominoGameTilesInputController::UpdateAvailableTurnHints() {
  SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  _selectedMoveHint = nullptr;
  for (TileMoveHint* hint : std::exchange(_moveHints, {})) {
    hint->Destroy();
  }
  _tiles->TableZone().ZoomTilesToFitMoveHints({});
  if (_tile && CanMakeTurn(*_tile)) {
    ShowMoveHints();
  }
  if (_isSelectionModeActive && _moveHints.empty()) {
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
  hand.UpdateFirstUsableTile(_tile ? nullptr : first);
}

void DominoGameTilesInputController::ShowMoveHints() {
  constexpr int aboveTiles = 1400;
  TableTilesZone& table = _tiles->TableZone();
  const std::vector<TableTilesZone::MoveHintInfo> hints = table.GetPossibleMoveHints(*_tile);
  const std::vector<Pose> poses = table.ZoomTilesToFitMoveHints(hints);
  for (std::size_t i = 0; i < hints.size(); ++i) {
    auto& hint = Make<TileMoveHint>(table.GetNode());
    hint.SetOrder(aboveTiles);
    hint.SetPosition(poses[i]);
    hint.ParentTile = hints[i].ParentTile;
    hint.SetScore(GetHypotheticalScore(hints[i]));
    _moveHints.push_back(&hint);
  }
}

/// What the tile in hand would bring there.
int DominoGameTilesInputController::GetHypotheticalScore(const TableTilesZone::MoveHintInfo& hint) const {
  const data::DominoTileSchema& tile = _tile->Values();
  if (!_room->GameSettings() || _room->GameSettings()->Mode != data::DominoGameMode::AllFives) {
    return 0;
  }
  int sum = tile.Sum();
  if (hint.ParentTile) {
    const std::vector<TableTilesZone::FreeEnd> ends = _tiles->TableZone().GetFreeEnds();
    const ConnectionId joint = hint.Connection.parent;
    sum = TableTilesZone::CountFreeEndsSum(ends) +
          tile.GetValueOrSumByConnectionIndex(GetOpposite(hint.Connection.child));
    auto covered = std::ranges::find(ends, hint.ParentTile, &TableTilesZone::FreeEnd::tile);
    bool isEnd = joint == ConnectionId::FirstEnd || joint == ConnectionId::SecondEnd;
    if (covered != ends.end() && (isEnd || covered->connection != ConnectionId::None)) {
      sum -= hint.ParentTile->Values().GetValueOrSumByConnectionIndex(joint);
    }
  }
  return sum % 5 == 0 ? sum : 0;
}

// What is done.

void DominoGameTilesInputController::MakeTurn(Tile* parentTile) {
  Tile& tile = *_tile;
  SelfPlayerTilesZone& hand = _tiles->SelfPlayerZone();
  TableTilesZone& table = _tiles->TableZone();
  const int parentIndex = parentTile ? table.IndexOf(*parentTile) : -1;
  const int moveNumber = table.SetMovePending(parentIndex);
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
  SelectMoveHint(nullptr);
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

/// The places on a long line are small, so a finger need not hit one. None if there is none so near.
TileMoveHint* DominoGameTilesInputController::FindPlaceNear(Point finger) const {
  constexpr float reach = 60;
  TileMoveHint* nearest = nullptr;
  float shortest = reach;
  for (TileMoveHint* hint : _moveHints) {
    const Pose place = hint->ToSpace();
    const Point half = hint->GetNode().Size() * 0.5f;
    const Point from = _tiles->Touch(finger, place);
    const float way = place.scale * std::hypot(std::max(std::abs(from.x) - half.x, 0.0f),  // to its edge
                                               std::max(std::abs(from.y) - half.y, 0.0f));
    if (way < shortest) {
      shortest = way;
      nearest = hint;
    }
  }
  return nearest;
}

/// Another tile on the table is no reason to put this one back.
void DominoGameTilesInputController::SelectPlace(Point finger) {
  const Tile* other = _tiles->FindAt<Tile>(finger);
  if (const TileMoveHint* hint = FindPlaceNear(finger)) {
    Tile* parent = hint->ParentTile.Get();
    ExitSelectionMode(true);
    MakeTurn(parent);
  } else if (!other || other->CurrentZone() == &_tiles->SelfPlayerZone()) {
    CancelSelectionMode();
  }
}

// The boneyard.

void DominoGameTilesInputController::SelectBoneyardTile(Point finger) {
  BoneyardTilesZone& boneyard = _tiles->BoneyardZone();
  Tile* tile = boneyard.CanSelectTile() ? _tiles->FindAt<Tile>(finger) : nullptr;
  bool isKnown = _tiles->BoneyardSpeculativeDrawMode();
  std::optional<int> slot = tile ? boneyard.TrySelectTile(*tile, isKnown) : std::nullopt;
  if (!slot || (isKnown && !_tiles->TrySpeculativeBoneyardPick(*slot))) {
    return;
  }
  _sounds->Play(SoundType::DominoBoneyardSelect);
  if (isKnown) {
    SendPicks();
  } else {
    Start(DrawBoneyard(*slot));
  }
}

/// The tile moves when the server says so.
Task<> DominoGameTilesInputController::DrawBoneyard(int slot) {
  co_await _gameActions->DrawBoneyard(slot);
  _tiles->BoneyardZone().UnlockTileSelection();
}

void DominoGameTilesInputController::SendPicks() {
  if (!_isSendingPicks) {
    Start(SendPicksOneByOne());
  }
}

/// The next one has to wait until the server has confirmed the one before.
Task<> DominoGameTilesInputController::SendPicksOneByOne() {
  constexpr double secondsAfterRefusal = 0.5;
  _isSendingPicks = true;
  while (std::optional<int> slot = _tiles->PeekNextUnconfirmedUnsentBoneyardPickedTile()) {
    if (co_await _gameActions->DrawBoneyard(*slot)) {
      _tiles->MarkSpeculativeBoneyardPickSent(*slot);
    } else {
      co_await Delay(secondsAfterRefusal);
    }
  }
  _isSendingPicks = false;
}

}  // namespace client
