#pragma once

#include "client_outdated_info_response.h"

namespace data {

enum class PlayerForbidReason { Deletion = 0, Ban = 1, ClientOutdated = 2 };

/// The reason why the server rejects all requests from a player.
struct PlayerForbidResponse {
  std::optional<PlayerForbidReason> ForbidReason;  // none if the response is not from the game server
  std::optional<json::Date> EndDate;               // of a ban
  std::string ReasonKey;                           // reasons to show to the player, separated by semicolons
  std::optional<ClientOutdatedInfoResponse> ClientOutdatedInfo;
  std::optional<std::int64_t> PlayerId;

  JSON(As<ByName>(ForbidReason), EndDate, ReasonKey, ClientOutdatedInfo, PlayerId)
};

}  // namespace data
