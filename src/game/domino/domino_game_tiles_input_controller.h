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

/// Lets the player lay his tiles with one finger: he taps one, or takes it to the table. Where a tapped tile has
/// several places, he then taps the one he means. A tile leaves the hand at once, and comes back if the server refuses
/// it. A finger on the boneyard draws, with the BoneyardPicker.
///
/// It stands in the TileController and takes the fingers there.
class DominoGameTilesInputController : public Attachment, public IDominoTilesActionsHandler {
 public:
  Event<> PlayerAnyInputBegan;
  Event<> PlayerTileInputBegan;

  /// A finger has touched neither an own tile nor the open boneyard.
  Event<Point> TableTouched;

  /// The player is to tap a place for his tile, or no longer is. The second tells whether he has.
  Event<bool, bool> ParentTileSelectionChanged;

  const std::vector<TileMoveHint*>& MoveHints() const { return _moveHints->All(); }

  /// Whether the player may lay this tile now, and there is a place for it.
  bool CanBePlayed(const Tile& tile) const;

  void OnCreate() override;

  bool OnGrab(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer& pointer) override;

  void OnPostTilesAction() override { ReviewHand(); }

 private:
  // The finger.
  void SelectTile(Tile& tile, const Pointer& pointer);
  void Follow(Point finger);
  void ScrollHand(Point finger);
  Pose GetPoseInHand(Point finger) const;
  Pose GetPoseOverTable(Point finger) const;
  void Drop();
  void ReleaseHandTile();
  void DeselectTile();

  // What may be done.
  void OnPresentedRoomDataUpdated();
  void ReviewHand();
  bool CanMakeTurn(const Tile& tile) const;
  void UpdateAvailableTurnHints();

  // What is done.
  void MakeTurn(Tile* parentTile);
  Task<> Send(data::DominoTileSchema tile, int parentTileIndex, int moveNumber);
  void EnterSelectionMode();
  void ExitSelectionMode(bool isParentSelected);
  void CancelSelectionMode();
  void SelectPlace(Point finger);
  void OnFirstTurnMade();

  Inject<DominoBaseGameActions> _gameActions;
  InjectIfAny<DominoClientSettingsService> _clientSettings;
  Inject<DominoGameRoomUpdateProcessor> _processor;
  Inject<DominoPlayerStorageService> _playerStorage;
  Inject<PresentedRoomDataModelOf<data::DominoGame>> _presentedRoom;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<SoundsAndVibrations> _sounds;
  Child<Body> _air{"air"};
  Setting<Point> _tileDragAreaRange{"tileDragAreaRange", {20, 420}};  // above the hand, where a tile turns to the table
  Setting<float> _hoverDistance{"hoverDistance", 90};                 // above the table
  Setting<float> _tileAboveFinger{"tileAboveFinger", 110};
  Setting<float> _tapPreventionThreshold{"tapPreventionThreshold", 60};  // sideways
  TileController* _tiles = nullptr;
  BoneyardPicker* _boneyardPicker = nullptr;
  TileMoveHints* _moveHints = nullptr;
  AllowedTiles _allowedTiles;

  // The tile that the finger has, or that waits for its place.
  Ref<Tile> _tile;
  int _finger = 0;
  double _pickedAt = 0;
  Point _pickedFrom;  // in the hand
  Point _grip;        // from the finger to the middle of the tile
  float _scrollOffsetAtStart = 0;
  bool _preventsTap = false;
  bool _isDraggedOutside = false;
  bool _hasDraggedOutsideOnce = false;
  bool _isSelectionModeActive = false;
  bool _isTapDone = false;  // the last one has played a tile, or has asked or told where to put it

  bool _isUsableShown = false;  // one has been in sight in this turn
};

}  // namespace client
