/*
 * Picks the colour group for a bet: the first configured entry with exactly this bet wins,
 * otherwise fixed thresholds decide.
 */
#include "table_colors_helper.h"

#include "data/configs.h"

namespace client {

namespace {

constexpr std::int64_t MinGoldBet = 100'000;
constexpr std::int64_t MinRedBet = 5000;

}  // namespace

std::string GetTableColorGroup(const data::LobbyConfig* lobbyConfig, std::int64_t bet) {
  if (lobbyConfig) {
    for (const data::BetConfig& config : lobbyConfig->Bets) {
      if (config.Bet == bet) {
        return config.TableColor;
      }
    }
  }
  // For example, 100'000 gives gold, 99'999 red and 4999 green.
  if (bet >= MinGoldBet) {
    return "gold";
  }
  return bet >= MinRedBet ? "red" : "green";
}

}  // namespace client
