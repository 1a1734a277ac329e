#pragma once

#include "engine/json/json.h"

namespace data {

/// The reason why the server rejected a request.
struct ErrorResponse {
  std::string Key;  // usually one of client::ResultKeys
  std::string Message;

  JSON(Key, Message)

  std::string ToText() const { return Key + ":" + Message; }
};

}  // namespace data
