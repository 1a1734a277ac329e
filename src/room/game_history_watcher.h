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

/// Remembers for how much the player plays and when a game has ended, and counts the games.
template <class Game>
class GameHistoryWatcher : public Service, public IRoomStateActionsHandler<Game> {
 public:
  void OnStart() override;
  void OnGameOver(const RoomUpdate<Game>& update) override;

 private:
  void OnRoomUpdated();
  void KeepBet(int bet);
  void KeepGameEnd();
  Task<> CountGame();

  Inject<TimeService> _time;
  Inject<IPlayerStorageService> _storage;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<AnalService> _analService;
  Inject<SocialServerMethods> _server;
  Inject<LastGameDataKeeper> _lastGame;
  Inject<RoomDataModelOf<Game>> _room;
  Inject<GameRoomUpdateProcessor<Game>> _processor;
  std::optional<int> _gamesTotal;  // as soon as the server has told
};

}  // namespace client
