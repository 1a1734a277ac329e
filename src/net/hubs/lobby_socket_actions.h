#pragma once

#include "data/games.h"
#include "data/lobby_rooms.h"
#include "lobby_socket_service.h"
#include "util/action_handlers_container.h"

namespace client {

/// Handles messages that concern the whole lobby, not individual tables.
class ILobbyActionsHandler {
 public:
  virtual ~ILobbyActionsHandler() = default;

  virtual void OnNewBetAvailable(const data::NewBetAvailableMessage&) {}
  virtual void OnAnotherClientConnected() {}
  virtual void OnLobbyConfigUpdated() {}
};

/// Handles changes to the list of tables in the lobby.
template <class Game>
class ILobbyRoomsActionsHandler {
 public:
  virtual ~ILobbyRoomsActionsHandler() = default;

  virtual void OnLobbyRoomRemoved(const data::LobbyRoomRemovedPayload& room) = 0;
  virtual void OnLobbyRoomUpdate(const data::LobbyRoomPreview<Game>& room) = 0;
  virtual void OnLobbyRoomsFullState(const data::LobbyRoomsPreview<Game>& rooms) = 0;
  virtual void OnLobbyRoomUpdates(const data::LobbyRoomUpdatesData<Game>& updates) = 0;
};

/// Forwards messages from the lobby's hub to handlers.
class LobbySocketActions : public Service {
 public:
  LobbySocketActions();

  ActionHandlersContainer<ILobbyActionsHandler> LobbyActionsHandlers;

  bool IsActive() const { return _socket->IsConnected(); }

  // These methods subscribe to updates about all tables with a certain bet. They return false if there is no
  // connection.
  bool SubscribeOnBet(std::int64_t bet) { return _socket->Send("SubscribeOnBet", bet); }
  bool SubscribeOnBetAndMode(std::int64_t bet, data::DominoGameMode mode);

 protected:
  Inject<LobbySocketService> _socket;

 private:
  Inject<RestService> _rest;
};

template <class Game>
class LobbySocketActionsOf : public LobbySocketActions {
 public:
  using Handler = ILobbyRoomsActionsHandler<Game>;

  LobbySocketActionsOf() {
    Forward("Lobby_RoomUpdate", &Handler::OnLobbyRoomUpdate);
    Forward("Lobby_RoomRemoved", &Handler::OnLobbyRoomRemoved);
    Forward("Lobby_RoomsFullState", &Handler::OnLobbyRoomsFullState);
    Forward("Lobby_RoomUpdates", &Handler::OnLobbyRoomUpdates);
  }

  ActionHandlersContainer<Handler> LobbyRoomsActionsHandlers;

 private:
  template <class Payload>
  void Forward(const char* method, void (Handler::*operation)(const Payload&)) {
    _socket->On(method, this,
                [this, operation](const Payload& payload) { LobbyRoomsActionsHandlers.Invoke(operation, payload); });
  }
};

}  // namespace client
