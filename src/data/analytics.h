#pragma once

#include "engine/json/json.h"

namespace data {

/// An analytics event.
struct UserEvent {
  std::string Type;
  std::int64_t TimestampMilliseconds = 0;  // server time
  bool Success = false;                    // false for errors
  std::string Payload;                     // JSON, or empty
  std::optional<std::string> ErrorKey;     // set in responses if the server rejected the event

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
