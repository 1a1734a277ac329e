#pragma once

#include "engine/json/json.h"

namespace data {

/// Some settings that the server keeps for the player.
struct PlayerClientSettingsResponse {
  std::string Data;  // JSON in a text, or empty if it keeps none
  std::optional<std::int64_t> LastModified;

  JSON(Data, LastModified)
};

}  // namespace data
