/*
 * Holds the newest known state of the room and raises Updated when it changes. Room updates are
 * filtered by room and sequential number, and the previous one is kept only if the two are
 * consecutive.
 */
#include "room_data_model.h"

#include "room_limits.h"
#include "room_state_service.h"

namespace client {

void RoomDataModel::UpdateRoomConnectionData(std::optional<data::RoomConnectionData> data) {
  bool mayHaveChanged = data || _connectionData;
  _connectionData = std::move(data);
  if (mayHaveChanged) {
    Updated.Raise();
  }
  // Runs even if nothing has changed. Without connection data it passes an empty id.
  _roomStateService->SetRoomId(RoomId());
}

void RoomDataModel::SetSelfPlayerId(std::int64_t id) {
  if (_selfPlayerId != id) {
    _selfPlayerId = id;
    Updated.Raise();
  }
}

void RoomDataModel::ClearModel() {
  if (_connectionData) {
    _connectionData.reset();
    Updated.Raise();
  }
  if (_selfPlayerId) {
    _selfPlayerId.reset();
    Updated.Raise();
  }
}

template <class Game>
void RoomDataModelOf<Game>::UpdateRoomSettings(data::RoomSettingsOf<Game> settings) {
  Sanitize(settings.SpecificGameSettings);
  _settings = std::move(settings);
  Updated.Raise();
}

template <class Game>
bool RoomDataModelOf<Game>::UpdateRoomData(RoomUpdate<Game> update) {
  bool isSameRoom = _update && _update->Id == update->Id;
  if (isSameRoom && update->SequentialNumber < _nextSequentialNumber) {
    return false;
  }
  // After update 7, the number 8 is expected: 7 is rejected as a duplicate, 8 keeps 7 as the
  // previous update, and 9 leaves it null. Another room may start at any number.
  bool isNextUpdate = isSameRoom && update->SequentialNumber == _nextSequentialNumber;
  _previousUpdate = isNextUpdate ? _update : nullptr;
  _nextSequentialNumber = update->SequentialNumber + 1;
  _update = update;
  Updated.Raise();
  if (_settings) {
    _settings->Bet = update->Bet;  // the players may have agreed on a higher one
  }
  _roomStateService->SetGameplayState(update->IsInGame());
  bool isStillCurrent = _update == update;  // false if a handler of Updated has cleared the model
  return isStillCurrent;
}

template <class Game>
void RoomDataModelOf<Game>::ClearModel() {
  if (_update) {
    _update = nullptr;
    Updated.Raise();
  }
  _previousUpdate = nullptr;
  RoomDataModel::ClearModel();
}

// The template's methods are defined in this source file, so each further game needs its own
// instantiation here to link.
template class RoomDataModelOf<data::QuarnGame>;
template class RoomDataModelOf<data::DominoGame>;

}  // namespace client
