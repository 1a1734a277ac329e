#pragma once

#include "room_data_model.h"

namespace client {

/// Notified of the changes in a room one by one, when the table is ready to show them.
template <class Game>
class IRoomStateActionsHandler {
 public:
  virtual ~IRoomStateActionsHandler() = default;

  /// Called first for each update. In this call, the game screen stores the update in the PresentedRoomDataModel.
  virtual void OnNewRoomUpdateData(const RoomUpdate<Game>&) {}

  /// Called when the table must be cleared and rebuilt from this update.
  virtual void OnTableCreatedOrReset(const RoomUpdate<Game>&) {}

  virtual void OnGameplayEntered(const RoomUpdate<Game>&) {}
  virtual void OnGameOver(const RoomUpdate<Game>&) {}
  virtual void OnGameResults(const RoomUpdate<Game>&) {}

  /// Called when a tournament game is over for the local player while others are still playing.
  virtual void OnPlayerWin(const RoomUpdate<Game>&) {}

  /// Called last for each update. Corrects the table if it does not match the update.
  virtual void OnValidateRoomState(const RoomUpdate<Game>&) {}

  // Return false from these methods to delay the end of the game or its results.
  virtual bool GameOverStartAllowed() { return true; }
  virtual bool GameResultsStartAllowed() { return true; }
};

}  // namespace client
