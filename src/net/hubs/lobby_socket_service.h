#pragma once

#include "net/rest/rest_service.h"
#include "socket_service_base.h"

namespace client {

/// The hub of the lobby of a game. What it tells comes from LobbySocketActions.
class LobbySocketService : public SocketServiceBase {
 public:
  /// `route` is the game in the paths of the server.
  explicit LobbySocketService(std::string route) : SocketServiceBase("LobbySocketService"), _route(std::move(route)) {}

  void OnStart() override { _rest->HostChosen.Add(this, &LobbySocketService::SetConnectionHost); }

  void SetConnectionHost(const std::string& host) { SetUrl("https://" + host + "/" + _route + "/lobbySocket"); }

 private:
  Inject<RestService> _rest;
  std::string _route;
};

}  // namespace client
