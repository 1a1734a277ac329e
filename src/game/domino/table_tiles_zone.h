#pragma once

#include "domino_table_tile_packer.h"
#include "room/domino_game_room_update_processor.h"
#include "tile_effect.h"
#include "tiles_zone.h"
#include "visible_table_area.h"

namespace client {

struct TileMoveAnimation;

/// The line of play. The last tile may be one that the player has laid himself: it waits there until the server has
/// agreed.
class TableTilesZone : public TilesZone, public IDominoStateCheckActionsHandler {
 public:
  enum class TileAdditionAnimationType { None, FromSelfHand, FromOpponentHand };

  /// Where a tile can be laid.
  struct MoveHintInfo {
    Tile* ParentTile;  // none for the first of a round
    TileConnection Connection;
    TableTilePosition TilePosition;
  };

  /// An open end of the line.
  struct FreeEnd {
    Tile* tile;
    data::DominoTileConnectionId connection;
  };

  /// A tile flies to its place, or has come there.
  Event<bool> MoveAnimationActivityChanged;

  /// The player's own move waits for the server, or no longer does.
  Event<bool> MovePendingChanged;

  /// The server has refused the last tile, or has not answered in time. It belongs into the hand.
  Event<Tile&> TileTakenBack;

  Event<int> EndsSumChanged;

  /// It has another place or size, as the window has.
  Event<> PlaceChanged;

  void Init(data::DominoGameMode gameMode);

  /// Follows the part of the screen where the table can be seen.
  void KeepPlace();

  /// Lays a tile, with -1 for its parent if it is the first. Gives how long that takes. Throws if the two don't match,
  /// and nothing has changed then.
  float AddTile(Tile& tile, int parentIndex, TileAdditionAnimationType type, bool finalMove);

  bool CheckMovePossible(const Tile& tile) const { return _packer.CanBeJoined(tile.Values()); }
  std::vector<MoveHintInfo> GetPossibleMoveHints(const Tile& tile);

  /// Shows these places as well or, without any, only the line. Gives where they are then.
  std::vector<Pose> ZoomTilesToFitMoveHints(const std::vector<MoveHintInfo>& hints);

  std::vector<FreeEnd> GetFreeEnds() const;
  static int CountFreeEndsSum(const std::vector<FreeEnd>& freeEnds);

  float TileScale() const { return _packer.TileScale(); }
  bool MoveAnimationActive() const { return _moveAnimationActive; }

  // The player's own move. Its number keeps late answers from others.
  bool MovePending() const { return _pendingMoveTimeout.IsPlaying(); }
  int SetMovePending(int unconfirmedTileParentIndex);
  void CancelMovePending();
  void RollbackPendingMove(int number);

  float Clear(bool animate, bool skipDelay) override;

  void OnCreate() override;
  void OnUpdate() override { _packer.Update(); }

  void OnValidatePendingMove(const std::vector<data::DominoTableTileSchema>& table,
                             const std::vector<data::DominoTileSchema>& selfTiles) override;

 protected:
  void OnTileLeaves(int index, int count) override;

 private:
  struct Joint {
    Vector place;  // where the two tiles meet
    Vector away;   // from there to the new tile
  };

  float AnimateTileMove(int index, TileAdditionAnimationType type, bool finalMove);
  const TileMoveAnimation& AnimationFor(int index, TileAdditionAnimationType type, bool finalMove) const;
  std::optional<Joint> JointOf(int index) const;
  void ShowTilePlaced(int index, bool finalMove, const std::vector<FreeEnd>& scored);
  void ShowEffect(TileEffect::Type type, Vector place);
  void OnTilePlaced();
  void SetMoveAnimationActive(bool isActive);
  void TakeLastTileBack();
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
  Motion _pendingMoveTimeout;
};

}  // namespace client
