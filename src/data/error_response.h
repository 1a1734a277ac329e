#pragma once

#include "engine/json/json.h"

namespace data {

/// Why the server has refused something.
struct ErrorResponse {
  std::string Key;  // one of client::ResultKeys, or another
  std::string Message;

  JSON(Key, Message)

  std::string ToText() const { return Key + ":" + Message; }
};

}  // namespace data
