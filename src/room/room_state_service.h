#pragma once

#include <string>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Tells the whole client whether the player sits in a room, and what goes on there.
class RoomStateService : public Service {
 public:
  Event<> RoomStateChanged;
  Event<> GameplayStateChanged;
  Event<> ResultsStateChanged;

  const std::string& RoomId() const { return _roomId; }  // empty if there is none
  bool IsInRoom() const { return !_roomId.empty(); }
  bool IsInGameplay() const { return _isInGameplay; }
  bool IsShowingResults() const { return _isShowingResults; }

  /// Without a room there is neither a game nor a result.
  void SetRoomId(const std::string& roomId);
  void SetGameplayState(bool isInGameplay);
  void SetResultsState(bool isShowingResults);

 private:
  std::string _roomId;
  bool _isInGameplay = false;
  bool _isShowingResults = false;
};

}  // namespace client
