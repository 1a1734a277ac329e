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
  _packer.AddTile(tile.Values(), parentIndex, data::HasSpinner(_gameMode),
                  type == TileAdditionAnimationType::FromSelfHand);
  InterruptAnimation(false);
  Insert(tile, _tiles.size());
  Arrange();
  if (type != TileAdditionAnimationType::None) {
    return AnimateTileMove(GetTileCount() - 1, type, finalMove);
  }
  tile.Settle();
  OnTilePlaced();
  return 0;
}

float TableTilesZone::AnimateTileMove(int index, TileAdditionAnimationType type, bool finalMove) {
  std::vector<FreeEnd> scoredEnds = GetFreeEnds();
  if (_gameMode != data::DominoGameMode::AllFives || data::ScoreOpenEnds(CountFreeEndsSum(scoredEnds)) == 0) {
    scoredEnds.clear();
  }
  const TileMoveAnimation& animation = AnimationFor(index, type, finalMove);
  Flight flight = animation.ToFlight();
  flight.seconds = scoredEnds.empty() ? animation.Duration : animation.DurationWithScore;
  if (std::optional<Joint> joint = JointOf(index)) {
    Vector maxOffset = joint->direction * _moveAnimOffsetAmount;
    flight.trajectory = [trajectory = std::move(flight.trajectory), maxOffset,
                         offsetCurve = animation.BodyOffsetEaseCurve](const Pose& from, const Pose& to,
                                                                      float progress) {
      Pose pose = trajectory(from, to, progress);
      pose.position = pose.position + maxOffset * (to.scale * offsetCurve(progress));
      return pose;
    };
  }
  float seconds = flight.seconds;
  flight.onLanding = [this, index, finalMove, scoredEnds = std::move(scoredEnds)] {
    PlayLandingEffects(index, finalMove, scoredEnds);
  };
  SetMoveAnimationActive(true);
  _tiles.back()->SetOrder(FrontOrder);
  Animate(*_tiles.back(), std::move(flight));
  return seconds;
}

const TileMoveAnimation& TableTilesZone::AnimationFor(int index, TileAdditionAnimationType type, bool finalMove) const {
  const TilesMovementPresets& presets = _presets->TilesMovementPresets;
  if (type == TileAdditionAnimationType::FromSelfHand) {
    return finalMove    ? presets.SelfFinalMoveConnectingTileAnimation
           : index == 0 ? presets.SelfMoveFirstTileAnimation
                        : presets.SelfMoveConnectingTileAnimation;
  }
  return finalMove    ? presets.OpponentFinalMoveConnectingTileAnimation
         : index == 0 ? presets.OpponentMoveFirstTileAnimation
                      : presets.OpponentMoveConnectingTileAnimation;
}

std::optional<TableTilesZone::Joint> TableTilesZone::JointOf(int index) const {
  TileConnection connection = _packer.GetParentTileConnection(index).second;
  if (!connection) {
    return {};
  }
  const TableTilePosition& position = _packer.GetTile(index).Position;
  GridPoint coordinates = position.GetConnectionCoordinates(connection.child);
  GridPoint directionToParent = position.GetConnectionDirection(connection.child);
  return Joint{
      _packer.GetPositionByGridCoordinates({static_cast<float>(coordinates.x), static_cast<float>(coordinates.y)}),
      {static_cast<float>(-directionToParent.x), static_cast<float>(directionToParent.y), 0}};
}

void TableTilesZone::PlayLandingEffects(int index, bool finalMove, const std::vector<FreeEnd>& scoredEnds) {
  Vector tilePosition = _tiles[static_cast<std::size_t>(index)]->TargetPose().position;
  if (std::optional<Joint> joint = JointOf(index)) {
    ShowEffect(TileEffect::Type::TileConnection, joint->position);
    if (finalMove) {
      ShowEffect(TileEffect::Type::FinalTile, tilePosition);
    }
    _sounds->Play(finalMove ? SoundType::DominoFinalTileConnected : SoundType::DominoTileConnected);
    if (!scoredEnds.empty()) {
      Point pushOffset = Point{joint->direction.x, joint->direction.y} * -_moveAnimCameraShakeAmount;
      Play(Push(GetSpace().GetNode(), pushOffset, 0.25f, {.halfSwingCount = 3, .reboundScale = 1}));
    }
  } else {
    ShowEffect(TileEffect::Type::FirstTile, tilePosition);
    _sounds->Play(SoundType::DominoFirstTilePlaced);
  }
  for (const FreeEnd& end : scoredEnds) {
    const Pose& pose = end.tile->TargetPose();
    float endOffset = end.tile->GetNode().Size(Height) / 4;
    if (end.connection != ConnectionId::SecondEnd) {
      ShowEffect(TileEffect::Type::TileEndScore, pose({0, -endOffset, 0}));
    }
    if (end.connection != ConnectionId::FirstEnd) {
      ShowEffect(TileEffect::Type::TileEndScore, pose({0, endOffset, 0}));
    }
  }
  OnTilePlaced();
}

void TableTilesZone::ShowEffect(TileEffect::Type type, Vector position) {
  auto& effect = Make<TileEffect>(GetNode());
  effect.SetOrder(FrontOrder);
  effect.Show(type, {position, {}, TileScale()});
}

void TableTilesZone::OnTilePlaced() {
  Arrange();
  SetMoveAnimationActive(false);
  EndsSumChanged.Raise(CountFreeEndsSum(GetFreeEnds()));
}

void TableTilesZone::SetMoveAnimationActive(bool isActive) {
  if (std::exchange(_moveAnimationActive, isActive) != isActive) {
    MoveAnimationActivityChanged.Raise(isActive);
  }
}

/// Moves all tiles to their places. Nearer tiles are drawn over the edges of those behind them.
void TableTilesZone::Arrange() {
  for (int i = 0; i < GetTileCount(); ++i) {
    Tile& tile = *_tiles[static_cast<std::size_t>(i)];
    Pose pose = _packer.GetTileTransform(i);
    tile.SetTargetPose(pose);
    if (!tile.IsFlying()) {
      tile.SetOrder(static_cast<int>(pose.position.y));
    }
  }
}

float TableTilesZone::Clear(bool animate, bool skipDelay) {
  std::ranges::reverse(_tiles);  // so that the first tile leaves first
  float seconds = TilesZone::Clear(animate, skipDelay);
  _packer.Reset();
  SetMoveAnimationActive(false);
  EndsSumChanged.Raise(0);
  return seconds;
}

void TableTilesZone::OnTileLeaving(int index, int count) {
  float volumeReduction = (1 - _presets->TilesMovementPresets.Clearing.MinVolume) * static_cast<float>(index);
  _sounds->Play(SoundType::DominoOnTileDiscard, 1 - volumeReduction / static_cast<float>(count));
}

// Possible moves.

std::vector<TableTilesZone::MoveHintInfo> TableTilesZone::GetPossibleMoveHints(const Tile& tile) {
  std::vector<MoveHintInfo> hints;
  for (const auto& candidate : _packer.FindCandidateParentTilesForNewTile(tile.Values())) {
    int parentIndex = candidate.ParentTileIndex;
    hints.push_back({parentIndex < 0 ? nullptr : _tiles[static_cast<std::size_t>(parentIndex)], candidate.Connection,
                     candidate.HypotheticalTilePosition});
  }
  return hints;
}

std::vector<Pose> TableTilesZone::ZoomTilesToFitMoveHints(const std::vector<MoveHintInfo>& hints) {
  std::vector<TableTilePosition> positions;
  std::ranges::transform(hints, std::back_inserter(positions), &MoveHintInfo::TilePosition);
  _packer.ZoomTilesToFitHypotheticalTiles(positions);
  Arrange();
  std::vector<Pose> poses;
  std::ranges::transform(positions, std::back_inserter(poses), [this](const TableTilePosition& position) {
    return _packer.GetTileTransformByGridPosition(position);
  });
  return poses;
}

std::vector<TableTilesZone::FreeEnd> TableTilesZone::GetFreeEnds() const {
  std::vector<FreeEnd> ends;
  std::ranges::transform(_packer.GetFreeEnds(), std::back_inserter(ends), [this](const auto& end) {
    return FreeEnd{_tiles[static_cast<std::size_t>(end.tileIndex)], end.connection};
  });
  return ends;
}

int TableTilesZone::CountFreeEndsSum(const std::vector<FreeEnd>& freeEnds) {
  int sum = 0;
  for (const FreeEnd& end : freeEnds) {
    sum += end.tile->Values().GetValueOrSumByConnectionIndex(end.connection);
  }
  return sum;
}

// The player's own pending move.

int TableTilesZone::SetMovePending(int unconfirmedTileParentIndex) {
  CancelMovePending();
  _unconfirmedTileParentIndex = unconfirmedTileParentIndex;
  _pendingMoveTimeout = Play();
  _pendingMoveTimeout.Wait(_presets->TilesMovementPresets.PendingMoveMaxDuration).Then([this] { RollbackLastTile(); });
  MovePendingChanged.Raise(true);
  return ++_lastMoveNumber;
}

void TableTilesZone::CancelMovePending() {
  if (MovePending()) {
    _pendingMoveTimeout.Kill();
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
  CancelMovePending();  // last, because listeners then check which tiles can be played
  OnTilePlaced();
}

void TableTilesZone::OnValidatePendingMove(const std::vector<data::DominoTableTileSchema>& table,
                                           const std::vector<data::DominoTileSchema>& selfTiles) {
  if (!MovePending()) {
    return;
  }
  const data::DominoTileSchema& pendingTile = _tiles.back()->Values();
  if (_tiles.size() == table.size() && pendingTile == table.back().Tile &&
      _unconfirmedTileParentIndex == table.back().ConnectedToIndex.value_or(-1)) {
    CancelMovePending();
  } else if (_tiles.size() != table.size() + 1 || std::ranges::find(selfTiles, pendingTile) == selfTiles.end()) {
    RollbackLastTile();
  }
}

}  // namespace client
