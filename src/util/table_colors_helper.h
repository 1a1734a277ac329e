#pragma once

#include <string>

namespace data {
struct LobbyConfig;
}  // namespace data

namespace client {

/// The name of the colours of a table with this stake: what the lobby's configuration says, or else by its height.
std::string GetTableColorGroup(const data::LobbyConfig* lobbyConfig, std::int64_t bet);

}  // namespace client
