/*
 * Rebuilds the tiles from scratch, ordered by place, and starts a separate delay for each.
 */
#include "game_over_players_table.h"

#include <map>

#include "game_over_player_tile.h"

namespace client {

void GameOverPlayersTable::SetData(const std::vector<data::PlayerResultData>& results, std::int64_t selfPlayerId) {
  GetNode().DestroyChildren();
  // A multimap keeps players who share a place, in their order in `results`.
  std::multimap<int, const data::PlayerResultData*> resultsByPlace;
  for (const data::PlayerResultData& result : results) {
    resultsByPlace.emplace(result.Place, &result);
  }
  double delay = 0;
  for (const auto& [place, result] : resultsByPlace) {
    auto& tile = Make<GameOverPlayerTile>(GetNode());
    tile.SetValue(*result, result->Id == selfPlayerId);
    // Increased before use, so at 0.15 the tiles appear after 0.15, 0.3 and 0.45 seconds.
    delay += _playerTileDelay;
    Start(tile.ShowTileAfterDelay(delay));
  }
}

}  // namespace client
