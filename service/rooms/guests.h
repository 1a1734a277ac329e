#pragma once

#include <cstdint>

namespace service {

class Hub;
struct Service;

/// Refuses to invite somebody to the tables of a game who is no friend, or who has only the other game open and would
/// never hear of it.
void CheckGuest(Service& service, const Hub& tables, std::int64_t from, std::int64_t to);

}  // namespace service
