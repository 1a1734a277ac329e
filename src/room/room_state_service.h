#pragma once

#include <string>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Keeps track of whether the player is in a room, and whether the room shows a game or its results.
class RoomStateService : public Service {
 public:
  Event<> RoomStateChanged;
  Event<> GameplayStateChanged;
  Event<> ResultsStateChanged;

  const std::string& RoomId() const { return _roomId; }  // empty if the player is not in a room
  bool IsInRoom() const { return !_roomId.empty(); }
  bool IsInGameplay() const { return _isInGameplay; }
  bool IsShowingResults() const { return _isShowingResults; }

  /// An empty id means that the player has left the room. This also resets the gameplay and results states.
  void SetRoomId(const std::string& roomId);
  void SetGameplayState(bool isInGameplay);
  void SetResultsState(bool isShowingResults);

 private:
  std::string _roomId;
  bool _isInGameplay = false;
  bool _isShowingResults = false;
};

}  // namespace client
