#include "game_history_watcher.h"

#include "data/configs.h"
#include "data/player_profile.h"
#include "game_room_update_processor.h"
#include "last_game_data_keeper.h"
#include "net/rest/methods/social_server_methods.h"
#include "runtime/iplayer_storage_service.h"
#include "runtime/time_service.h"
#include "services/analytics/anal_service.h"
#include "services/configs/configs_keeper.h"

namespace client {

template <class Game>
void GameHistoryWatcher<Game>::OnStart() {
  _processor->RoomStateActionsHandlers.Add(this);
  _room->Updated.Add(this, &GameHistoryWatcher::OnRoomUpdated);
}

template <class Game>
void GameHistoryWatcher<Game>::OnRoomUpdated() {
  const data::RoomUpdateData* update = _room->RoomUpdateData();
  if (!update) {
    return;
  }
  if (update->IsInGame() && _lastGame->LastRoomBet != update->Bet) {
    SaveBet(update->Bet);
  }
  if (_room->SelfPlayerId() && update->IsGameFinishedForPlayer(*_room->SelfPlayerId())) {
    SaveGameEndTime();  // OnGameOver is called later if the others are still playing
  }
}

/// Saves the bet, and preselects it for the next game if the lobby offers it. Does not preselect the bet of a
/// tournament, because an entry fee says nothing about the player's usual bets.
template <class Game>
void GameHistoryWatcher<Game>::SaveBet(int bet) {
  _lastGame->LastRoomBet = bet;
  const data::LobbyConfig* config = _configsKeeper->LobbyConfig();
  bool isLobbyRoom = _room->RoomUpdateData()->RoomType == data::RoomType::Lobby;
  if (!isLobbyRoom || !config) {
    return;
  }
  bool isBetAvailable = std::ranges::find(config->Bets, bet, &data::BetConfig::Bet) != config->Bets.end();
  if (isBetAvailable) {
    _playerStorage->UpdateBet(bet);
  }
}

template <class Game>
void GameHistoryWatcher<Game>::SaveGameEndTime() {
  _lastGame->UpdateLastGameEnd(_time->ServerTimestampSeconds());
}

template <class Game>
void GameHistoryWatcher<Game>::OnGameOver(const RoomUpdate<Game>&) {
  SaveGameEndTime();
  Start(CountGame());
}

template <class Game>
Task<> GameHistoryWatcher<Game>::CountGame() {
  if (_totalGames) {
    ++*_totalGames;
  } else {
    auto profile = co_await _server->GetSelfProfileStatsOnly();
    if (profile && profile->Stats) {
      _totalGames = profile->Stats->GamesTotal;  // already includes this game
    } else {
      LogError("Failed to get games total from self profile");
    }
  }
  _analytics->LogGamesPlayed(_totalGames.value_or(0));
}

template class GameHistoryWatcher<data::QuarnGame>;
template class GameHistoryWatcher<data::DominoGame>;

}  // namespace client
