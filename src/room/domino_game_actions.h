#pragma once

#include "client.h"
#include "data/domino.h"
#include "engine/core/scope.h"

namespace client {

class BaseGameActions;
class DominoRoomServerMethods;
class RoomDataModel;

/// The local player's moves in Domino. The methods return true if the server has accepted the move.
class DominoBaseGameActions : public Service {
 public:
  /// Plays the first tile of a round.
  virtual Task<bool> Lead(data::DominoTileSchema tile) = 0;

  /// Plays a tile next to the one at `connectionToTileIndex` in the list of tiles on the table.
  virtual Task<bool> Attack(data::DominoTileSchema tile, int connectionToTileIndex) = 0;

  virtual Task<bool> DrawBoneyard(int boneyardSlotIndex) = 0;
};

class DominoServerGameActions final : public DominoBaseGameActions {
 public:
  Task<bool> Lead(data::DominoTileSchema tile) override;
  Task<bool> Attack(data::DominoTileSchema tile, int connectionToTileIndex) override;
  Task<bool> DrawBoneyard(int boneyardSlotIndex) override;

 private:
  Inject<BaseGameActions> _actions;
  Inject<RoomDataModel> _room;
  Inject<DominoRoomServerMethods> _server;
};

}  // namespace client
