#pragma once

#include "games.h"

namespace data {

/// Creates the settings of a public room without a bet.
inline RoomSettingsOf<QuarnGame> CreateRoomSettings(const QuarnSettings& settings) {
  return {.SpecificGameSettings = settings};
}
inline RoomSettingsOf<DominoGame> CreateRoomSettings(const DominoSettings& settings) {
  return {.SpecificGameSettings = settings};
}

}  // namespace data
