#pragma once

#include "net/rest/rest_service.h"
#include "socket_service_base.h"

namespace client {

/// The connection to the server hub for a game's lobby. LobbySocketActions forwards the messages from the server.
class LobbySocketService : public SocketServiceBase {
 public:
  /// `route` is the part of the URL that selects the game, see data::QuarnGame::Route.
  explicit LobbySocketService(std::string route) : SocketServiceBase("LobbySocketService"), _route(std::move(route)) {}

  void OnStart() override { _rest->HostChosen.Add(this, &LobbySocketService::SetConnectionHost); }

  void SetConnectionHost(const std::string& host) { SetUrl("https://" + host + "/" + _route + "/lobbySocket"); }

 private:
  Inject<RestService> _rest;
  std::string _route;
};

}  // namespace client
