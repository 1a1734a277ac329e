#pragma once

#include <string>

namespace data {
struct LobbyConfig;
}  // namespace data

namespace client {

/// Returns the colour group of a table with this bet, as configured for the lobby. If the bet is not configured,
/// chooses a group by the amount.
std::string GetTableColorGroup(const data::LobbyConfig* lobbyConfig, std::int64_t bet);

}  // namespace client
