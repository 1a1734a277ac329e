#pragma once

#include <string>

namespace data {
struct LobbyConfig;
}  // namespace data

namespace client {

/// Returns the colour group of a bet from the lobby's configuration. If the bet is not listed there, chooses a group by
/// its amount.
std::string GetTableColorGroup(const data::LobbyConfig* lobbyConfig, std::int64_t bet);

}  // namespace client
