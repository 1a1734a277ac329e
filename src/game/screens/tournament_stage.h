#pragma once

#include "room/room_data_model.h"

namespace client {

using TournamentStage = data::TournamentRoomUpdateData<data::QuarnGame>;

/// What an update says of the stage of a series, if the room has one.
inline const TournamentStage* StageOf(const data::RoomUpdateData* update) {
  return dynamic_cast<const TournamentStage*>(update);
}

}  // namespace client
