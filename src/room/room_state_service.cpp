/*
 * Stores the room id and two flags, raising a value's event only after storing a different value,
 * so that repeated calls with the same value raise nothing.
 */
#include "room_state_service.h"

namespace client {

void RoomStateService::SetRoomId(const std::string& roomId) {
  if (_roomId != roomId) {
    _roomId = roomId;
    RoomStateChanged.Raise();
  }
  // Runs after RoomStateChanged is raised, and even if the id was already empty, so a repeated
  // empty id still clears flags set since.
  if (!IsInRoom()) {
    SetGameplayState(false);
    SetResultsState(false);
  }
}

void RoomStateService::SetGameplayState(bool isInGameplay) {
  if (_isInGameplay != isInGameplay) {
    _isInGameplay = isInGameplay;
    GameplayStateChanged.Raise();
  }
}

void RoomStateService::SetResultsState(bool isShowingResults) {
  if (_isShowingResults != isShowingResults) {
    _isShowingResults = isShowingResults;
    ResultsStateChanged.Raise();
  }
}

}  // namespace client
