/*
 * Implements the queries on a room's state that don't depend on the game, and the mappings of
 * player and stage states. Player lookups go through the virtual GetPlayers, so they work for each
 * room type.
 */
#include "room_update.h"

namespace data {

std::optional<std::vector<BasePlayerGameResult>> RoomUpdateData::PlayerGameResults() const {
  // The local player's own result takes precedence. If it has no player results, those of the
  // finished game are used.
  if (GameResult && GameResult->PlayerResults) {
    return GameResult->PlayerResults;
  }
  if (GameOver && GameOver->PlayerResults) {
    // The element types differ, so each result is converted to BasePlayerGameResult.
    return std::vector<BasePlayerGameResult>(GameOver->PlayerResults->begin(), GameOver->PlayerResults->end());
  }
  return {};
}

const RoomUpdatePlayerData* RoomUpdateData::GetPlayerRoomDataById(std::optional<std::int64_t> playerId) const {
  for (const RoomUpdatePlayerData* player : GetPlayers()) {
    // An empty playerId equals no ID, so the result is then null.
    if (playerId == player->Id) {
      return player;
    }
  }
  return nullptr;
}

bool RoomUpdateData::IsGameFinishedForPlayer(std::int64_t playerId) const {
  const RoomUpdatePlayerData* player = GetPlayerRoomDataById(playerId);
  return player && player->IsGameFinished();
}

/// In the state RaiseBetConfirmationButReady, the player must still answer whether to accept a higher bet.
bool IsReady(LobbyRoomPlayerState state) {
  // Gameplay is not included, so a player in that state does not count as ready.
  return state == LobbyRoomPlayerState::Ready || state == LobbyRoomPlayerState::RaiseBetInitiate ||
         state == LobbyRoomPlayerState::RaiseBetAccept || state == LobbyRoomPlayerState::RaiseBetDecline;
}

SeriesStageStatus ToSeriesStageStatus(StageStatus status) {
  switch (status) {
    case StageStatus::StageWon:
    case StageStatus::SeriesCompleted:
      return SeriesStageStatus::Passed;
    case StageStatus::StageDefeated:
    case StageStatus::StageDefeatedWithoutOptions:
      return SeriesStageStatus::Defeated;
    default:  // also after a draw, because the stage is then played again
      return SeriesStageStatus::NotStarted;
  }
}

}  // namespace data
