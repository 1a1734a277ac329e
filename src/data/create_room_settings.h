#pragma once

#include "games.h"

namespace data {

/// For a room in which this is played. It is open to everybody, and has no stake yet.
inline RoomSettingsOf<QuarnGame> CreateRoomSettings(const QuarnSettings& settings) {
  return {.SpecificGameSettings = settings};
}
inline RoomSettingsOf<DominoGame> CreateRoomSettings(const DominoSettings& settings) {
  return {.SpecificGameSettings = settings};
}

}  // namespace data
