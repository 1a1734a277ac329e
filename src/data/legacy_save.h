#pragma once

#include "engine/json/json.h"

namespace data {

/// The save file that older versions of the client wrote to the same folder. The access token in it lets players keep
/// their account.
struct LegacySave {
  static constexpr const char* FileName = "SaveData.json";

  std::string AccessToken;

  JSON(Named("AccessToken", AccessToken))
};

}  // namespace data
