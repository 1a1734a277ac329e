#include "table_colors_helper.h"

#include "data/configs.h"

namespace client {

std::string GetTableColorGroup(const data::LobbyConfig* lobbyConfig, std::int64_t bet) {
  if (lobbyConfig) {
    for (const data::BetConfig& config : lobbyConfig->Bets) {
      if (config.Bet == bet) {
        return config.TableColor;
      }
    }
  }
  return bet >= 100'000 ? "gold" : bet >= 5000 ? "red" : "green";
}

}  // namespace client
