#include "room_state_service.h"

namespace client {

void RoomStateService::SetRoomId(const std::string& roomId) {
  if (std::exchange(_roomId, roomId) != roomId) {
    RoomStateChanged.Raise();
  }
  if (!IsInRoom()) {
    SetGameplayState(false);
    SetResultsState(false);
  }
}

void RoomStateService::SetGameplayState(bool isInGameplay) {
  if (std::exchange(_isInGameplay, isInGameplay) != isInGameplay) {
    GameplayStateChanged.Raise();
  }
}

void RoomStateService::SetResultsState(bool isShowingResults) {
  if (std::exchange(_isShowingResults, isShowingResults) != isShowingResults) {
    ResultsStateChanged.Raise();
  }
}

}  // namespace client
