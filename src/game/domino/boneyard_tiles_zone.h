#pragma once

#include "engine/scene/graphics.h"
#include "game/table/interface_place.h"
#include "room/domino_game_room_update_processor.h"
#include "tiles_zone.h"

namespace client {

/// The tiles that nobody has yet. They are spread out when the player has to draw, and each keeps its place.
class BoneyardTilesZone : public TilesZone, public IDominoTilesActionsHandler {
 public:
  /// It begins to open.
  Event<> Opened;

  /// Puts tiles into all places that are not empty.
  void Init(const std::vector<bool>& emptySlots);

  bool Shown() const { return _isShown; }
  void Close() { SetBoneyardShown(false); }

  /// Whether a tap draws a tile.
  bool CanSelectTile() const { return _isShown && !_isLocked; }

  /// The place of a tile that the player has tapped. None if it is not one of these. The tile waits for the server
  /// then, with all others, but not if it is known already what it is.
  std::optional<int> TrySelectTile(Tile& tile, bool speculativeDraw);

  /// The server has answered.
  void UnlockTileSelection();

  /// Gives a tile away. None if there is none.
  Tile* PickTile(int index);

  void KeepPlace();

  void OnCreate() override;
  void OnBoneyardShow(const std::vector<data::DominoTileSchema>&) override { SetBoneyardShown(true); }
  void OnBoneyardDraw(std::int64_t playerId, int, const std::optional<data::DominoTileSchema>&,
                      data::DominoRoomPlayerGameplayState playerState) override;

 private:
  Pose PlaceOf(int slot) const;
  int IndexOfSlot(const Tile* tile) const;
  void SetBoneyardShown(bool isShown);
  void HideWithoutGame();
  void Open(float share);
  void OnOpened();

  Inject<DominoGameRoomUpdateProcessor> _processor;
  Inject<RoomDataModelOf<data::DominoGame>> _room;
  Inject<PresentedRoomDataModelOf<data::DominoGame>> _presentedRoom;
  Setting<int> _mostColumns{"mostColumns", 7};
  Setting<Point> _step{"step", {108, 196}};  // from one tile to the next
  Setting<float> _margin{"marginOfTiles", 30};
  Setting<float> _tileScale{"scaleOfTiles", 0.66f};
  Setting<float> _pickedTileRelativeScale{"pickedTileRelativeScale", 0.95f};
  Setting<float> _height{"height", 60};  // above the table
  InterfacePlace _hand{"cardFanAlign"};  // it opens above the hand
  InterfacePlace _counter{"boneyard"};   // out of its counter
  std::vector<Tile*> _slots;             // none where a tile was drawn
  int _rows = 1;
  int _columns = 1;
  Ref<Tile> _pickedTile;
  float _openShare = 0;
  Motion _opening;
  bool _isShown = false;
  bool _isLocked = false;
};

}  // namespace client
