#pragma once

#include "engine/scene/graphics.h"
#include "game/table/node_anchor.h"
#include "room/domino_game_room_update_processor.h"
#include "tiles_zone.h"

namespace client {

/// The boneyard: the tiles that nobody has drawn yet. It opens when the local player has to draw. Each tile stays in
/// its slot until it is drawn.
class BoneyardTilesZone : public TilesZone, public IDominoTilesActionsHandler {
 public:
  /// Raised when the boneyard starts to open.
  Event<> Opened;

  /// Replaces all tiles. `emptySlots[i]` is true if the tile in slot `i` has already been drawn.
  void Init(const std::vector<bool>& emptySlots);

  bool Shown() const { return _isShown; }
  void Close() { SetBoneyardShown(false); }

  /// True if the player can draw a tile by tapping it.
  bool CanSelectTile() const { return _isShown && !_isSelectionLocked; }

  int SlotIndexOf(const Tile& tile) const;  // -1 if the tile is not in the boneyard

  /// Shows a tapped tile as pending until the server responds. No other tile can be selected until UnlockTileSelection
  /// is called. Returns the tile's slot, or nothing if the tile is not in the boneyard.
  std::optional<int> TrySelectTile(Tile& tile);

  /// Must be called when the server has responded to a draw.
  void UnlockTileSelection();

  /// Removes and returns the tile in a slot. Returns null if the slot is empty.
  Tile* PickTile(int slot);

  void UpdatePosition();

  void OnCreate() override;
  void OnBoneyardShow(const std::vector<data::DominoTileSchema>&) override { SetBoneyardShown(true); }
  void OnBoneyardDraw(std::int64_t playerId, int, const std::optional<data::DominoTileSchema>&,
                      data::DominoRoomPlayerGameplayState playerState) override;

 private:
  void SetSlotCount(int count);
  Pose GetTilePose(int slot) const;
  void SetBoneyardShown(bool isShown);
  void HideIfNotInGame();
  void UpdatePose();
  void OnAnimationFinished();

  Inject<DominoGameRoomUpdateProcessor> _processor;
  Inject<RoomDataModelOf<data::DominoGame>> _room;
  Inject<PresentedRoomDataModelOf<data::DominoGame>> _presentedRoom;
  Setting<int> _maxColumns{"maxColumns", 7};
  Setting<Point> _step{"step", {108, 196}};  // from one tile to the next
  Setting<float> _margin{"tileMargin", 30};
  Setting<float> _tileScale{"tileScale", 0.66f};
  Setting<float> _pickedTileRelativeScale{"pickedTileRelativeScale", 0.95f};
  Setting<float> _height{"height", 60};     // above the table
  NodeAnchor _handAnchor{"cardFanAlign"};   // the open boneyard lies above this node
  NodeAnchor _tileCountAnchor{"boneyard"};  // the closed boneyard lies on this node
  std::vector<Tile*> _slots;                // null where a tile was drawn
  int _rowCount = 1;
  int _columnCount = 1;
  WeakRef<Tile> _pickedTile;  // stays here until the server confirms the draw
  float _openProgress = 0;
  Motion _openMotion;
  bool _isShown = false;
  bool _isSelectionLocked = false;
};

}  // namespace client
