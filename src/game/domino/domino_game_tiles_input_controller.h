#pragma once

#include "allowed_tiles.h"
#include "engine/scene/pointer.h"
#include "tile_move_hints.h"

namespace client {

class BoneyardPicker;
class DominoBaseGameActions;
class DominoClientSettingsService;
class DominoPlayerStorageService;
class ProcessingGameActionsQueue;
class SoundsAndVibrations;
class TileController;

/// Lets the player play tiles by tapping or dragging them with one finger. If a tapped tile fits in several places, the
/// player then taps one of them. The tile leaves the hand immediately, and returns if the server rejects the move.
/// BoneyardPicker handles touches on the boneyard.
///
/// Must be attached to the node of a TileController, whose pointer input it handles.
class DominoGameTilesInputController : public Attachment, public IDominoTilesActionsHandler {
 public:
  Event<> PlayerAnyInputBegan;
  Event<> PlayerTileInputBegan;

  /// Raised when the player touches anything but their own tiles while the boneyard is closed.
  Event<Point> TableTouched;

  /// Raised with true when the player starts choosing a place for a tile, and with false when they stop. The second
  /// argument is true if they have chosen a place.
  Event<bool, bool> ParentTileSelectionChanged;

  const std::vector<TileMoveHint*>& MoveHints() const { return _moveHints->All(); }

  /// True if the local player may play this tile now, and the tile matches an open end of the line.
  bool CanBePlayed(const Tile& tile) const;

  void OnCreate() override;

  bool OnGrab(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer& pointer) override;

  void OnPostTilesAction() override { UpdateHand(); }

 private:
  // Pointer input.
  void HandlePress(const Pointer& pointer);
  void StartDrag(Tile& tile, const Pointer& pointer);
  void DragTo(Point stagePoint);
  void HighlightNearestHint();
  void ScrollHand(Point stagePoint);
  Pose GetPoseInHand(Point stagePoint) const;
  Pose GetPoseOverTable(Point stagePoint) const;
  void DropTile();
  void RejectTile();
  void ReleaseHandTile();
  void DeselectTile();

  // Available moves.
  void OnPresentedRoomDataUpdated();
  void UpdateHand();
  bool CanMakeTurn(const Tile& tile) const;  // doesn't check whether the tile matches the line
  void UpdateAvailableTurnHints();
  void MarkUsableTiles();
  std::vector<Tile*> FindUsableTiles() const;

  // Making a move.
  void MakeTurn(Tile* parentTile);
  Task<> Send(data::DominoTileSchema tile, int parentTileIndex, int moveNumber);
  void EnterSelectionMode();
  void ExitSelectionMode(bool isParentSelected);
  void CancelSelectionMode();
  void HandleSelectionTap(Point stagePoint);
  void DismissFirstMoveHint();

  Inject<DominoBaseGameActions> _gameActions;
  InjectOptional<DominoClientSettingsService> _clientSettings;
  Inject<DominoGameRoomUpdateProcessor> _processor;
  Inject<DominoPlayerStorageService> _playerStorage;
  Inject<PresentedRoomDataModelOf<data::DominoGame>> _presentedRoom;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<SoundsAndVibrations> _sounds;
  Child<Body> _dragHolder{"dragHolder"};
  /// The heights above the hand at which a dragged tile starts and finishes tilting to match the table.
  Setting<Point> _tileDragAreaRange{"tileDragAreaRange", {20, 420}};
  Setting<float> _hoverDistance{"hoverDistance", 90};  // above the table
  Setting<float> _tileOffsetAboveFinger{"tileAboveFinger", 110};
  Setting<float> _scrollThreshold{"scrollThreshold", 60};  // in horizontal distance; a shorter drag can still be a tap
  TileController* _tileController = nullptr;
  BoneyardPicker* _boneyardPicker = nullptr;
  TileMoveHints* _moveHints = nullptr;
  AllowedTiles _allowedTiles;

  // The tile that is being dragged, or whose place the player is choosing.
  WeakRef<Tile> _tile;
  int _fingerId = 0;
  double _pickTime = 0;
  Point _pickPosition;  // in the hand's coordinates
  Point _grabOffset;    // from the finger to the centre of the tile
  float _scrollOffsetAtStart = 0;
  bool _hasScrolledHand = false;
  bool _isOutsideHand = false;
  bool _hasBeenOutsideHand = false;  // also true after the tile is dragged back
  bool _isTooFarForTap = false;

  bool _isSelectionModeActive = false;
  bool _shouldIgnoreSecondTap = false;  // of a double tap, because the first one had an effect

  bool _hasShownUsableTileThisTurn = false;
};

}  // namespace client
