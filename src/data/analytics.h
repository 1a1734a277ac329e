#pragma once

#include "engine/json/json.h"

namespace data {

/// Something that has happened in the client.
struct UserEvent {
  std::string Type;
  std::int64_t TimestampMilliseconds = 0;  // by the clock of the server
  bool Success = false;                    // an error is none
  std::string Payload;                     // JSON in a text, or empty
  std::optional<std::string> ErrorKey;     // also why the server has refused it

  JSON(Type, TimestampMilliseconds, Success, Payload, ErrorKey)
};

struct UserEventsBatch {
  std::vector<UserEvent> Events;

  JSON(Events)
};

struct UserEventsResult {
  int AcceptedEventsCount = 0;
  std::vector<UserEvent> Errors;

  JSON(AcceptedEventsCount, Errors)
};

}  // namespace data
