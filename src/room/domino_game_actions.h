#pragma once

#include "client.h"
#include "data/domino.h"
#include "engine/core/scope.h"

namespace client {

class BaseGameActions;
class DominoRoomServerMethods;
class RoomDataModel;

/// The moves of Domino. The calls tell whether the server has agreed.
class DominoBaseGameActions : public Service {
 public:
  /// Lays the first tile of a round.
  virtual Task<bool> Lead(data::DominoTileSchema tile) = 0;

  /// Joins a tile to another, which goes by its place in the list of the table.
  virtual Task<bool> Attack(data::DominoTileSchema tile, int connectionToTileIndex) = 0;

  virtual Task<bool> DrawBoneyard(int boneyardSlotIndex) = 0;
};

class DominoServerGameActions final : public DominoBaseGameActions {
 public:
  Task<bool> Lead(data::DominoTileSchema tile) override;
  Task<bool> Attack(data::DominoTileSchema tile, int connectionToTileIndex) override;
  Task<bool> DrawBoneyard(int boneyardSlotIndex) override;

 private:
  /// The room, for a move. It counts if it is the first.
  std::string RoomForMove();

  Inject<BaseGameActions> _actions;
  Inject<RoomDataModel> _room;
  Inject<DominoRoomServerMethods> _server;
};

}  // namespace client
