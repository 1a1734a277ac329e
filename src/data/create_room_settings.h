#pragma once

#include "games.h"

namespace data {

/// Returns settings for a public room without a bet.
inline RoomSettingsOf<QuarnGame> CreateRoomSettings(const QuarnSettings& settings) {
  return {.SpecificGameSettings = settings};
}
inline RoomSettingsOf<DominoGame> CreateRoomSettings(const DominoSettings& settings) {
  return {.SpecificGameSettings = settings};
}

}  // namespace data
