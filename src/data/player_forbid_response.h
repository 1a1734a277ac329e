#pragma once

#include "client_outdated_info_response.h"

namespace data {

enum class PlayerForbidReason { Deletion = 0, Ban = 1, ClientOutdated = 2 };

/// Why the server turns a player away.
struct PlayerForbidResponse {
  std::optional<PlayerForbidReason> ForbidReason;  // without one this is no such answer
  std::optional<json::Date> EndDate;               // of a ban
  std::string ReasonKey;                           // of a text
  std::optional<ClientOutdatedInfoResponse> ClientOutdatedInfo;
  std::optional<std::int64_t> PlayerId;

  JSON(As<ByName>(ForbidReason), EndDate, ReasonKey, ClientOutdatedInfo, PlayerId)
};

}  // namespace data
