#pragma once

#include "room/room_data_model.h"

namespace client {

using TournamentStage = data::TournamentRoomUpdateData<data::QuarnGame>;

/// Casts a room update to a tournament stage. Returns null for other rooms.
inline const TournamentStage* AsTournamentStage(const data::RoomUpdateData* update) {
  return dynamic_cast<const TournamentStage*>(update);
}

}  // namespace client
