#pragma once

#include "engine/json/json.h"

namespace data {

/// What the client that players had before this one has left in the same folder: with this token they keep their
/// account.
struct LegacySave {
  static constexpr const char* FileName = "SaveData.json";

  std::string AccessToken;

  JSON(Named("AccessToken", AccessToken))
};

}  // namespace data
