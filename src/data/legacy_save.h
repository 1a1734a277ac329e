#pragma once

#include "engine/json/json.h"

namespace data {

/// The save file of older versions of the client. Its access token lets players keep their account.
struct LegacySave {
  static constexpr const char* FileName = "SaveData.json";

  std::string AccessToken;

  JSON(Named("AccessToken", AccessToken))
};

}  // namespace data
