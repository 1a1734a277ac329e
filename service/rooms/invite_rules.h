#pragma once

#include <cstdint>

namespace service {

class Hub;
struct Service;

/// Throws ApiError if the players aren't friends, or if the invited player has only the other game open and wouldn't
/// see the invitation. `tables` is the hub of the game's tables.
void CheckCanInvite(Service& service, const Hub& tables, std::int64_t from, std::int64_t to);

}  // namespace service
