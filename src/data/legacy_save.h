#pragma once

#include "engine/json/json.h"

namespace data {

/// What an older client has kept.
struct LegacySave {
  static constexpr const char* FileName = "SaveData.json";

  std::string AccessToken;

  JSON(Named("AccessToken", AccessToken))
};

}  // namespace data
