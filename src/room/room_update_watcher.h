#pragma once

#include "data/game_messages.h"
#include "game_room_update_processor.h"

namespace client {

class BaseGameActions;
class GameRoomActions;
class GameSocketService;
class IUIController;

/// Receives messages from the game server, and forwards them to the services that handle them. `Room` is one of the
/// room types in data/games.h.
template <class Room>
class RoomUpdateWatcher : public Service {
 public:
  using Game = typename Room::Game;

  void OnStart() override;

  /// Stores a room update, and enqueues the steps that bring the table up to date. Ignores outdated updates.
  void EnqueueRoomUpdate(typename Room::Update update);

 private:
  Task<> AwaitFirstUpdate();
  void OnRemovedFromRoom(data::KickReason reason);
  void OnTargetRoomNotFound();
  void OnTargetRoomFound(const data::RoomConnectionData& newConnection);
  void OnReaction(const data::GameReactionPayload& reaction);
  void OnAnotherClientConnected();

  Inject<GameSocketService> _gameSocket;
  Inject<IUIController> _uiController;
  Inject<GameRoomActions> _roomActions;
  Inject<BaseGameActions> _gameActions;
  Inject<RoomDataModelOf<Game>> _room;
  Inject<GameRoomUpdateProcessor<Game>> _processor;
  CancellationSource _connectionCancellation;
  bool _isAwaitingFirstUpdate = false;  // no update since the hub last connected
};

}  // namespace client
