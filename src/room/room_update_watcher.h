#pragma once

#include "data/game_messages.h"
#include "game_room_update_processor.h"

namespace client {

class BaseGameActions;
class GameRoomActions;
class GameSocketService;
class IUIController;

/// Takes what the game hub tells to where it belongs. Room is a kind of room, see data/games.h.
template <class Room>
class RoomUpdateWatcher : public Service {
 public:
  using Game = typename Room::Game;

  void OnStart() override;

  /// Takes an update of the room. Steps that lead there go to the queue, unless it is older than what is known.
  void EnqueueRoomUpdate(typename Room::Update update);

 private:
  Task<> AwaitFirstUpdate();
  void OnRemovedFromRoom(data::KickReason reason);
  void OnReaction(const data::GameReactionPayload& reaction);
  void OnAnotherClientConnected();

  Inject<GameSocketService> _gameSocket;
  Inject<IUIController> _uiController;
  Inject<GameRoomActions> _roomActions;
  Inject<BaseGameActions> _gameActions;
  Inject<RoomDataModelOf<Game>> _room;
  Inject<GameRoomUpdateProcessor<Game>> _processor;
  CancellationSource _connection;
  bool _isSilent = false;  // since the last connection began
};

}  // namespace client
