#pragma once

#include "room_state_actions_handler.h"

namespace client {

class AnalService;
class ConfigsKeeper;
class IPlayerStorageService;
class LastGameDataKeeper;
class SocialServerMethods;
class TimeService;
template <class Game>
class GameRoomUpdateProcessor;

/// Saves the player's last bet and the end time of the last game, and counts games for analytics.
template <class Game>
class GameHistoryWatcher : public Service, public IRoomStateActionsHandler<Game> {
 public:
  void OnStart() override;
  void OnGameOver(const RoomUpdate<Game>& update) override;

 private:
  void OnRoomUpdated();
  void SaveBet(int bet);
  void SaveGameEndTime();
  Task<> CountGame();

  Inject<TimeService> _time;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<AnalService> _analytics;
  Inject<SocialServerMethods> _server;
  Inject<LastGameDataKeeper> _lastGame;
  Inject<RoomDataModelOf<Game>> _room;
  Inject<GameRoomUpdateProcessor<Game>> _processor;
  std::optional<int> _totalGames;  // empty until the server responds
};

}  // namespace client
