#pragma once

#include <stdexcept>

#include "data/error_response.h"
#include "data/player_forbid_response.h"
#include "server.h"

namespace service {

/// The JSON format of requests and responses, which is the same as in hubs.
inline constexpr json::Options ApiFormat = json::HubPayloads;

/// Thrown to reject a call. The client gets `reply` instead of the usual response.
struct ApiError : std::runtime_error {
  explicit ApiError(net::Reply reply, const std::string& reason = "refused")
      : std::runtime_error(reason), reply(std::move(reply)) {}

  /// `key` selects the error message that the client shows.
  explicit ApiError(const std::string& key, int status = 400)
      : ApiError({.status = status, .body = json::ToText(data::ErrorResponse{key, ""}, ApiFormat)}, key) {}

  /// Reports that the player is locked out, for example because of a ban.
  explicit ApiError(const data::PlayerForbidResponse& forbid)
      : ApiError({.status = 403, .body = json::ToText(forbid, ApiFormat)}, "forbidden") {}

  net::Reply reply;
};

}  // namespace service
