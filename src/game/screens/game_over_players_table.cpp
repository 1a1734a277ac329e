#include "game_over_players_table.h"

#include "game_over_player_tile.h"

namespace client {

void GameOverPlayersTable::SetData(const std::vector<data::PlayerResultData>& results, std::int64_t selfPlayerId) {
  for (Node* oldTile : std::vector(GetNode().Children())) {
    oldTile->Destroy();
  }
  std::vector<const data::PlayerResultData*> sortedResults;
  std::ranges::transform(results, std::back_inserter(sortedResults), [](const auto& result) { return &result; });
  std::ranges::sort(sortedResults, {}, [](const auto* result) { return std::pair(result->Place, result); });
  double delay = 0;
  for (const data::PlayerResultData* result : sortedResults) {
    auto& tile = Make<GameOverPlayerTile>(GetNode());
    tile.SetValue(*result, result->Id == selfPlayerId);
    Start(tile.ShowTileAfterDelay(delay += _playerTileDelay));
  }
}

}  // namespace client
