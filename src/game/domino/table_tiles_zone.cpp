#include "table_tiles_zone.h"

#include "data/domino_rules.h"
#include "domino_presets_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

using ConnectionId = data::DominoTileConnectionId;

namespace {

// Drawing order of flying tiles and effects: above all other tiles.
constexpr int FrontOrder = 1500;

/// Converts a direction on the grid, where y points up, to a direction on the table, where y points down.
Vector ToTableDirection(GridPoint direction) {
  return {static_cast<float>(direction.x), static_cast<float>(-direction.y), 0};
}

/// Returns the trajectory with an additional offset. `offsetCurve` maps the progress to a fraction of `maxOffset`.
TrajectoryFunction WithOffset(TrajectoryFunction trajectory, Vector maxOffset, Curve offsetCurve) {
  return [trajectory = std::move(trajectory), maxOffset, offsetCurve = std::move(offsetCurve)](
             const Pose& from, const Pose& to, float progress) {
    Pose pose = trajectory(from, to, progress);
    pose.position = pose.position + maxOffset * (to.scale * offsetCurve(progress));
    return pose;
  };
}

}  // namespace

void TableTilesZone::OnCreate() { _processor->StateCheckActionsHandlers.Add(this); }

void TableTilesZone::Init(data::DominoGameMode gameMode) {
  _gameMode = gameMode;
  _packer.SetSettings(TilePackerSettings::For(gameMode));
}

void TableTilesZone::UpdatePosition() {
  if (std::optional<Rect> area = _visibleArea.GetIfChanged(GetSpace())) {
    Point middle = area->Centre();
    SetPose({{middle.x, middle.y, 0}});
    _packer.SetAreaRect(*area);
    Arrange();
    AreaChanged.Raise();
  }
}

// Playing tiles.

float TableTilesZone::AddTile(Tile& tile, int parentIndex, TileAdditionAnimationType type, bool finalMove) {
  bool isOwnMove = type == TileAdditionAnimationType::FromSelfHand;
  _packer.AddTile(tile.Values(), parentIndex, data::HasSpinner(_gameMode), /*deferredGridUpdateIsAllowed=*/isOwnMove);
  InterruptAnimation();  // otherwise, the previous tile would report the end of the move when it lands
  Insert(tile, _tiles.size());
  Arrange();
  if (type == TileAdditionAnimationType::None) {
    tile.Settle();
    OnTilePlaced();
    return 0;
  }
  return AnimateTileMove(GetTileCount() - 1, type, finalMove);
}

float TableTilesZone::AnimateTileMove(int index, TileAdditionAnimationType type, bool finalMove) {
  std::vector<FreeEnd> scoredEnds = GetScoredEnds();
  const TileMoveAnimation& animation = GetMoveAnimation(index, type, finalMove);
  float seconds = scoredEnds.empty() ? animation.Duration : animation.DurationWithScore;
  Flight flight = animation.ToFlight();
  flight.seconds = seconds;
  if (std::optional<Joint> joint = FindJoint(index)) {
    Vector maxPullBack = joint->direction * _moveAnimOffsetAmount;
    flight.trajectory = WithOffset(std::move(flight.trajectory), maxPullBack, animation.BodyOffsetEaseCurve);
  }
  flight.onLanding = [this, index, finalMove, scoredEnds = std::move(scoredEnds)] {
    PlayLandingEffects(index, finalMove, scoredEnds);
  };
  SetMoveAnimationActive(true);
  GetTile(index).SetOrder(FrontOrder);
  Animate(GetTile(index), std::move(flight));
  return seconds;
}

/// Returns the open ends if the sum of their pips scores points. Otherwise, returns an empty list.
std::vector<TableTilesZone::FreeEnd> TableTilesZone::GetScoredEnds() const {
  if (_gameMode != data::DominoGameMode::AllFives) {
    return {};
  }
  std::vector<FreeEnd> ends = GetFreeEnds();
  bool hasScored = data::ScoreOpenEnds(CountFreeEndsSum(ends)) != 0;
  return hasScored ? ends : std::vector<FreeEnd>();
}

const TileMoveAnimation& TableTilesZone::GetMoveAnimation(int index, TileAdditionAnimationType type,
                                                          bool finalMove) const {
  const TilesMovementPresets& presets = _presets->TilesMovementPresets;
  bool isOwnMove = type == TileAdditionAnimationType::FromSelfHand;
  if (finalMove) {
    return isOwnMove ? presets.SelfFinalMoveConnectingTileAnimation : presets.OpponentFinalMoveConnectingTileAnimation;
  }
  if (index == 0) {
    return isOwnMove ? presets.SelfMoveFirstTileAnimation : presets.OpponentMoveFirstTileAnimation;
  }
  return isOwnMove ? presets.SelfMoveConnectingTileAnimation : presets.OpponentMoveConnectingTileAnimation;
}

std::optional<TableTilesZone::Joint> TableTilesZone::FindJoint(int index) const {
  TileConnection connection = _packer.GetParentTileConnection(index).second;
  if (!connection) {
    return {};
  }
  const TableTilePosition& position = _packer.GetTile(index).Position;
  GridPoint joint = position.GetConnectionCoordinates(connection.child);
  GridPoint directionToParent = position.GetConnectionDirection(connection.child);
  return Joint{_packer.GetPositionByGridCoordinates(joint), ToTableDirection(-directionToParent)};
}

void TableTilesZone::PlayLandingEffects(int index, bool finalMove, const std::vector<FreeEnd>& scoredEnds) {
  Vector tilePosition = GetTile(index).TargetPose().position;
  if (std::optional<Joint> joint = FindJoint(index)) {
    ShowEffect(TileEffect::Type::TileConnection, joint->position);
    if (finalMove) {
      ShowEffect(TileEffect::Type::FinalTile, tilePosition);
    }
    _sounds->Play(finalMove ? SoundType::DominoFinalTileConnected : SoundType::DominoTileConnected);
    if (!scoredEnds.empty()) {
      ShakeTable(*joint);
    }
  } else {
    ShowEffect(TileEffect::Type::FirstTile, tilePosition);
    _sounds->Play(SoundType::DominoFirstTilePlaced);
  }
  for (const FreeEnd& end : scoredEnds) {
    HighlightEnd(end);
  }
  OnTilePlaced();
}

/// Pushes the table away from the new tile, and lets it swing back.
void TableTilesZone::ShakeTable(const Joint& joint) {
  Point offset = Point{joint.direction.x, joint.direction.y} * -_moveAnimCameraShakeAmount;
  Play(Push(GetSpace().GetNode(), offset, 0.25f, {.halfSwingCount = 3, .reboundScale = 1}));
}

/// Highlights the half that counts towards the score. Both halves count if the tile lies crosswise, or if it is the
/// only one on the table.
void TableTilesZone::HighlightEnd(const FreeEnd& end) {
  const Pose& pose = end.tile->TargetPose();
  float offset = end.tile->GetNode().Size(Height) / 4;  // of the centre of a half
  bool isFirstHalfScored = end.connection != ConnectionId::SecondEnd;
  bool isSecondHalfScored = end.connection != ConnectionId::FirstEnd;
  if (isFirstHalfScored) {
    ShowEffect(TileEffect::Type::TileEndScore, pose({0, -offset, 0}));
  }
  if (isSecondHalfScored) {
    ShowEffect(TileEffect::Type::TileEndScore, pose({0, offset, 0}));
  }
}

void TableTilesZone::ShowEffect(TileEffect::Type type, Vector position) {
  auto& effect = Make<TileEffect>(GetNode());
  effect.SetOrder(FrontOrder);
  effect.Show(type, {position, {}, TileScale()});
}

void TableTilesZone::OnTilePlaced() {
  Arrange();  // also moves the tile from the front to its place in the drawing order
  SetMoveAnimationActive(false);
  EndsSumChanged.Raise(CountFreeEndsSum(GetFreeEnds()));
}

void TableTilesZone::SetMoveAnimationActive(bool isActive) {
  if (_moveAnimationActive != isActive) {
    _moveAnimationActive = isActive;
    MoveAnimationActivityChanged.Raise(isActive);
  }
}

/// Moves all tiles to their places. Nearer tiles are drawn over the edges of those behind them.
void TableTilesZone::Arrange() {
  for (int i = 0; i < GetTileCount(); ++i) {
    Tile& tile = GetTile(i);
    Pose pose = _packer.GetTileTransform(i);
    tile.SetTargetPose(pose);
    if (!tile.IsFlying()) {
      tile.SetOrder(static_cast<int>(pose.position.y));
    }
  }
}

float TableTilesZone::Clear(ClearAnimation animation) {
  float seconds = TilesZone::Clear(animation);
  _packer.Reset();
  SetMoveAnimationActive(false);
  EndsSumChanged.Raise(0);
  return seconds;
}

/// Plays a sound for each tile that leaves the table, a little more quietly each time.
void TableTilesZone::OnTileLeaving(int index, int count) {
  float maxVolumeReduction = 1 - _presets->TilesMovementPresets.Clearing.MinVolume;
  float volumeReduction = maxVolumeReduction * static_cast<float>(index) / static_cast<float>(count);
  _sounds->Play(SoundType::DominoOnTileDiscard, 1 - volumeReduction);
}

// Possible moves.

std::vector<TableTilesZone::MoveHintInfo> TableTilesZone::GetPossibleMoveHints(const Tile& tile) {
  std::vector<MoveHintInfo> hints;
  for (const auto& candidate : _packer.FindCandidateParentTilesForNewTile(tile.Values())) {
    bool hasParent = candidate.ParentTileIndex >= 0;
    Tile* parent = hasParent ? &GetTile(candidate.ParentTileIndex) : nullptr;
    hints.push_back({parent, candidate.Connection, candidate.HypotheticalTilePosition});
  }
  return hints;
}

std::vector<Pose> TableTilesZone::ZoomTilesToFitMoveHints(const std::vector<MoveHintInfo>& hints) {
  std::vector<TableTilePosition> positions;
  for (const MoveHintInfo& hint : hints) {
    positions.push_back(hint.TilePosition);
  }
  _packer.ZoomTilesToFitHypotheticalTiles(positions);
  Arrange();
  std::vector<Pose> poses;
  for (const TableTilePosition& position : positions) {
    poses.push_back(_packer.GetTileTransformByGridPosition(position));
  }
  return poses;
}

std::vector<TableTilesZone::FreeEnd> TableTilesZone::GetFreeEnds() const {
  std::vector<FreeEnd> ends;
  for (const DominoTableTilePacker::FreeEnd& end : _packer.GetFreeEnds()) {
    ends.push_back({&GetTile(end.tileIndex), end.connection});
  }
  return ends;
}

int TableTilesZone::CountFreeEndsSum(const std::vector<FreeEnd>& freeEnds) {
  int sum = 0;
  for (const FreeEnd& end : freeEnds) {
    sum += end.tile->Values().GetValueOrSumByConnectionIndex(end.connection);
  }
  return sum;
}

// The pending move.

int TableTilesZone::SetMovePending(int unconfirmedTileParentIndex) {
  CancelMovePending();
  _unconfirmedTileParentIndex = unconfirmedTileParentIndex;
  float maxSeconds = _presets->TilesMovementPresets.PendingMoveMaxDuration;
  _pendingMoveTimer = Play().Wait(maxSeconds).Then([this] { RollbackLastTile(); });
  MovePendingChanged.Raise(true);
  return ++_lastMoveNumber;
}

void TableTilesZone::CancelMovePending() {
  if (MovePending()) {
    _pendingMoveTimer.Kill();
    MovePendingChanged.Raise(false);
  }
}

void TableTilesZone::RollbackPendingMove(int number) {
  if (MovePending() && number == _lastMoveNumber) {
    RollbackLastTile();
  }
}

void TableTilesZone::RollbackLastTile() {
  Tile& tile = *_tiles.back();
  _packer.RemoveTile();
  Remove(tile);
  TileRolledBack.Raise(tile);
  CancelMovePending();  // only now, because listeners check which tiles in the hand can be played
  OnTilePlaced();       // the same updates are needed after a tile has left the line
}

void TableTilesZone::OnValidatePendingMove(const std::vector<data::DominoTableTileSchema>& table,
                                           const std::vector<data::DominoTileSchema>& selfTiles) {
  if (!MovePending()) {
    return;
  }
  const data::DominoTileSchema& pendingTile = _tiles.back()->Values();
  bool isConfirmed = _tiles.size() == table.size() && pendingTile == table.back().Tile &&
                     _unconfirmedTileParentIndex == table.back().ConnectedToIndex.value_or(-1);
  bool isStillPossible =
      _tiles.size() == table.size() + 1 && std::ranges::find(selfTiles, pendingTile) != selfTiles.end();
  if (isConfirmed) {
    ConfirmPendingMove();
  } else if (!isStillPossible) {
    RollbackLastTile();
  }
}

}  // namespace client
