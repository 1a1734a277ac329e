#include "table_tiles_zone.h"

#include "data/domino_rules.h"
#include "domino_presets_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

using ConnectionId = data::DominoTileConnectionId;

namespace {

// In which order things are drawn, on the table.
constexpr int AboveTiles = 1500;

}  // namespace

void TableTilesZone::OnCreate() { _processor->StateCheckActionsHandlers.Add(this); }

void TableTilesZone::Init(data::DominoGameMode gameMode) {
  _gameMode = gameMode;
  _packer.SetSettings(TilePackerSettings::For(gameMode));
}

void TableTilesZone::KeepPlace() {
  if (std::optional<Rect> area = _visibleArea.TakeNew(GetSpace())) {
    Point middle = area->Centre();
    SetPose({{middle.x, middle.y, 0}});
    _packer.SetAreaRect(*area);
    Arrange();
    PlaceChanged.Raise();
  }
}

// Tiles that are laid.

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
  std::vector<FreeEnd> scored = GetFreeEnds();
  if (_gameMode != data::DominoGameMode::AllFives || data::CountFives(CountFreeEndsSum(scored)) == 0) {
    scored.clear();
  }
  const TileMoveAnimation& animation = AnimationFor(index, type, finalMove);
  Flight flight = animation.ToFlight();
  flight.seconds = scored.empty() ? animation.Duration : animation.DurationWithScore;
  if (std::optional<Joint> joint = JointOf(index)) {
    Vector away = joint->away * _moveAnimOffsetAmount;
    flight.way = [way = std::move(flight.way), away, offset = animation.BodyOffsetEaseCurve](
                     const Pose& from, const Pose& to, float share) {
      Pose pose = way(from, to, share);
      pose.position = pose.position + away * (to.scale * offset(share));
      return pose;
    };
  }
  float seconds = flight.seconds;
  flight.onLanding = [this, index, finalMove, scored = std::move(scored)] { ShowTilePlaced(index, finalMove, scored); };
  SetMoveAnimationActive(true);
  _tiles.back()->SetOrder(AboveTiles);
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
  GridPoint place = position.GetConnectionCoordinates(connection.child);
  GridPoint toParent = position.GetConnectionDirection(connection.child);
  return Joint{_packer.GetPositionByGridCoordinates({static_cast<float>(place.x), static_cast<float>(place.y)}),
               {static_cast<float>(-toParent.x), static_cast<float>(toParent.y), 0}};
}

void TableTilesZone::ShowTilePlaced(int index, bool finalMove, const std::vector<FreeEnd>& scored) {
  Vector place = _tiles[static_cast<std::size_t>(index)]->Goal().position;
  if (std::optional<Joint> joint = JointOf(index)) {
    ShowEffect(TileEffect::Type::TileConnection, joint->place);
    if (finalMove) {
      ShowEffect(TileEffect::Type::FinalTile, place);
    }
    _sounds->Play(finalMove ? SoundType::DominoFinalTileConnected : SoundType::DominoTileConnected);
    if (!scored.empty()) {
      Point push = Point{joint->away.x, joint->away.y} * -_moveAnimCameraShakeAmount;
      Play(Push(GetSpace().GetNode(), push, 0.25f, {.times = 3, .back = 1}));
    }
  } else {
    ShowEffect(TileEffect::Type::FirstTile, place);
    _sounds->Play(SoundType::DominoFirstTilePlaced);
  }
  for (const FreeEnd& end : scored) {
    const Pose& pose = end.tile->Goal();
    float half = end.tile->GetNode().Size(Height) / 4;
    if (end.connection != ConnectionId::SecondEnd) {
      ShowEffect(TileEffect::Type::TileEndScore, pose({0, -half, 0}));
    }
    if (end.connection != ConnectionId::FirstEnd) {
      ShowEffect(TileEffect::Type::TileEndScore, pose({0, half, 0}));
    }
  }
  OnTilePlaced();
}

void TableTilesZone::ShowEffect(TileEffect::Type type, Vector place) {
  auto& effect = Make<TileEffect>(GetNode());
  effect.SetOrder(AboveTiles);
  effect.Show(type, {place, {}, TileScale()});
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

/// All tiles glide to where the packer wants them now. The nearer ones hide the edges of those behind them.
void TableTilesZone::Arrange() {
  for (int i = 0; i < GetTileCount(); ++i) {
    Tile& tile = *_tiles[static_cast<std::size_t>(i)];
    Pose pose = _packer.GetTileTransform(i);
    tile.SetGoal(pose);
    if (!tile.IsFlying()) {
      tile.SetOrder(static_cast<int>(pose.position.y));
    }
  }
}

float TableTilesZone::Clear(bool animate, bool skipDelay) {
  std::ranges::reverse(_tiles);  // the first one leaves first
  float seconds = TilesZone::Clear(animate, skipDelay);
  _packer.Reset();
  SetMoveAnimationActive(false);
  EndsSumChanged.Raise(0);
  return seconds;
}

void TableTilesZone::OnTileLeaves(int index, int count) {
  float softer = (1 - _presets->TilesMovementPresets.Clearing.MinVolume) * static_cast<float>(index);
  _sounds->Play(SoundType::DominoOnTileDiscard, 1 - softer / static_cast<float>(count));
}

// What could be laid.

std::vector<TableTilesZone::MoveHintInfo> TableTilesZone::GetPossibleMoveHints(const Tile& tile) {
  std::vector<MoveHintInfo> hints;
  for (const auto& candidate : _packer.FindCandidateParentTilesForNewTile(tile.Values())) {
    int parent = candidate.ParentTileIndex;
    hints.push_back({parent < 0 ? nullptr : _tiles[static_cast<std::size_t>(parent)], candidate.Connection,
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

// The player's own move.

int TableTilesZone::SetMovePending(int unconfirmedTileParentIndex) {
  CancelMovePending();
  _unconfirmedTileParentIndex = unconfirmedTileParentIndex;
  _pendingMoveTimeout = Play();
  _pendingMoveTimeout.Wait(_presets->TilesMovementPresets.PendingMoveMaxDuration).Then([this] { TakeLastTileBack(); });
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
    TakeLastTileBack();
  }
}

void TableTilesZone::TakeLastTileBack() {
  Tile& tile = *_tiles.back();
  _packer.RemoveTile();
  Remove(tile);
  TileTakenBack.Raise(tile);
  CancelMovePending();  // who hears of it asks what fits now, and whether it is seen
  OnTilePlaced();
}

void TableTilesZone::OnValidatePendingMove(const std::vector<data::DominoTableTileSchema>& table,
                                           const std::vector<data::DominoTileSchema>& selfTiles) {
  if (!MovePending()) {
    return;
  }
  const data::DominoTileSchema& own = _tiles.back()->Values();
  if (_tiles.size() == table.size() && own == table.back().Tile &&
      _unconfirmedTileParentIndex == table.back().ConnectedToIndex.value_or(-1)) {
    CancelMovePending();
  } else if (_tiles.size() != table.size() + 1 || std::ranges::find(selfTiles, own) == selfTiles.end()) {
    TakeLastTileBack();
  }
}

}  // namespace client
