#pragma once

#include <cstdint>

namespace service {

class Hub;
struct Service;

/// Throws ApiError if the players aren't friends, or if the invited player wouldn't see the invitation because their
/// client shows the other game.
void CheckCanInvite(Service& service, const Hub& tableHub, std::int64_t from, std::int64_t to);

}  // namespace service
