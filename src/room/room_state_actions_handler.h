#pragma once

#include "room_data_model.h"

namespace client {

/// Hears what becomes of a room, step by step, when the table has come so far.
template <class Game>
class IRoomStateActionsHandler {
 public:
  virtual ~IRoomStateActionsHandler() = default;

  /// The first step of each update. The game screen presents it now.
  virtual void OnNewRoomUpdateData(const RoomUpdate<Game>&) {}

  /// What lies on the table goes, and is built anew from this update alone.
  virtual void OnTableCreatedOrReset(const RoomUpdate<Game>&) {}

  virtual void OnGameplayEntered(const RoomUpdate<Game>&) {}
  virtual void OnGameOver(const RoomUpdate<Game>&) {}
  virtual void OnGameResults(const RoomUpdate<Game>&) {}

  /// A game of a tournament is over for this player, while others still play.
  virtual void OnPlayerWin(const RoomUpdate<Game>&) {}

  /// The last step: if the table is not as this update says, it is put right.
  virtual void OnValidateRoomState(const RoomUpdate<Game>&) {}

  // These hold a step back.
  virtual bool GameOverStartAllowed() { return true; }
  virtual bool GameResultsStartAllowed() { return true; }
};

}  // namespace client
