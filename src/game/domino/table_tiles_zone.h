#pragma once

#include "domino_table_tile_packer.h"
#include "room/domino_game_room_update_processor.h"
#include "tile_effect.h"
#include "tiles_zone.h"
#include "visible_table_area.h"

namespace client {

/// The line of tiles on the table. The last tile may be the local player's pending move, which the server has not
/// confirmed yet.
class TableTilesZone : public TilesZone, public IDominoStateCheckActionsHandler {
 public:
  enum class TileAdditionAnimationType { None, FromSelfHand, FromOpponentHand };

  /// A place where a tile can be played.
  struct MoveHintInfo {
    Tile* ParentTile;  // null for the first tile of a round
    TileConnection Connection;
    TableTilePosition TilePosition;
  };

  /// An open end of the line.
  struct FreeEnd {
    Tile* tile;
    data::DominoTileConnectionId connection;
  };

  /// Raised with true when a tile starts flying to its place, and with false when it has landed.
  Event<bool> MoveAnimationActivityChanged;

  /// Raised with true when the local player's move becomes pending, and with false when it no longer is.
  Event<bool> MovePendingChanged;

  /// Raised when the server rejects the last tile or does not respond in time. The listener must return the tile to the
  /// hand.
  Event<Tile&> TileRolledBack;

  /// Raised with the sum of the pips at the open ends.
  Event<int> EndsSumChanged;

  /// Raised when the visible area moves or is resized.
  Event<> AreaChanged;

  void Init(data::DominoGameMode gameMode);

  /// Adjusts the layout if the visible area of the table has changed.
  void UpdatePosition();

  /// Plays a tile; `parentIndex` is -1 for the first tile. Returns the duration of the animation in seconds. If the
  /// tiles don't match, throws std::invalid_argument and leaves the table unchanged.
  float AddTile(Tile& tile, int parentIndex, TileAdditionAnimationType type, bool finalMove);

  bool CheckMovePossible(const Tile& tile) const { return _packer.CanConnect(tile.Values()); }
  std::vector<MoveHintInfo> GetPossibleMoveHints(const Tile& tile);

  /// Zooms out until the hints are visible, too, and returns their poses. If there are no hints, zooms back in on the
  /// line.
  std::vector<Pose> ZoomTilesToFitMoveHints(const std::vector<MoveHintInfo>& hints);

  std::vector<FreeEnd> GetFreeEnds() const;
  static int CountFreeEndsSum(const std::vector<FreeEnd>& freeEnds);

  float TileScale() const { return _packer.TileScale(); }
  bool MoveAnimationActive() const { return _moveAnimationActive; }

  // The local player's move that the server has not confirmed yet. SetMovePending returns a move number, so that a late
  // response can't roll back a later move.
  bool MovePending() const { return _pendingMoveTimer.IsPlaying(); }
  int SetMovePending(int unconfirmedTileParentIndex);
  void ConfirmPendingMove() { CancelMovePending(); }
  void CancelMovePending();
  void RollbackPendingMove(int number);

  float Clear(ClearAnimation animation) override;

  void OnCreate() override;
  void OnUpdate() override { _packer.Update(); }

  void OnValidatePendingMove(const std::vector<data::DominoTableTileSchema>& table,
                             const std::vector<data::DominoTileSchema>& selfTiles) override;

 protected:
  void OnTileLeaving(int index, int count) override;

 private:
  struct Joint {
    Vector position;   // where the two tiles meet
    Vector direction;  // from there to the new tile
  };

  float AnimateTileMove(int index, TileAdditionAnimationType type, bool finalMove);
  std::vector<FreeEnd> GetScoredEnds() const;
  const TileMoveAnimation& GetMoveAnimation(int index, TileAdditionAnimationType type, bool finalMove) const;
  std::optional<Joint> FindJoint(int index) const;
  void PlayLandingEffects(int index, bool finalMove, const std::vector<FreeEnd>& scoredEnds);
  void ShakeTable(const Joint& joint);
  void HighlightEnd(const FreeEnd& end);
  void ShowEffect(TileEffect::Type type, Vector position);
  void OnTilePlaced();
  void SetMoveAnimationActive(bool isActive);
  void RollbackLastTile();
  void Arrange();

  Inject<DominoGameRoomUpdateProcessor> _processor;
  Setting<float> _moveAnimOffsetAmount{"moveAnimOffsetAmount", 40};
  Setting<float> _moveAnimCameraShakeAmount{"moveAnimCameraShakeAmount", 14};
  VisibleTableArea _visibleArea{Rect{-520, -900, 1040, 1800}};
  DominoTableTilePacker _packer{TilePackerSettings()};
  data::DominoGameMode _gameMode = data::DominoGameMode::Classic;
  bool _moveAnimationActive = false;
  int _unconfirmedTileParentIndex = -1;
  int _lastMoveNumber = 0;
  Motion _pendingMoveTimer;
};

}  // namespace client
