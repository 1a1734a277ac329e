#pragma once

#include <stdexcept>

#include "data/error_response.h"
#include "data/player_forbid_response.h"
#include "server.h"

namespace service {

/// Thrown by whoever finds that a call may not be answered, with what to say instead.
struct Refusal : std::runtime_error {
  explicit Refusal(net::Reply reply, const std::string& reason = "refused")
      : std::runtime_error(reason), reply(std::move(reply)) {}

  /// The client knows the key and has a text for it.
  explicit Refusal(const std::string& key, int status = 400)
      : Refusal({.status = status, .body = json::ToText(data::ErrorResponse{key, ""}, json::HubPayloads)}, key) {}

  /// Turns the player away altogether.
  explicit Refusal(const data::PlayerForbidResponse& forbid)
      : Refusal({.status = 403, .body = json::ToText(forbid, json::HubPayloads)}, "forbidden") {}

  net::Reply reply;
};

}  // namespace service
