/*
 * Passes messages from the lobby hub on to registered handlers, after doing the work that must
 * come first, and sends the subscriptions.
 */
#include "lobby_socket_actions.h"

#include "net/rest/rest_service.h"

namespace client {

LobbySocketActions::LobbySocketActions() {
  _socket->On("NewBetAvailable", this, [this](const data::NewBetAvailableMessage& message) {
    LobbyActionsHandlers.Invoke(&ILobbyActionsHandler::OnNewBetAvailable, message);
  });
  _socket->On("LobbyConfigUpdated", this, [this] {
    // Comes before the handlers, because they may request the config in response.
    _rest->InvalidateQueries("/clientConfigs/lobby");
    LobbyActionsHandlers.Invoke(&ILobbyActionsHandler::OnLobbyConfigUpdated);
  });
  _socket->On("AnotherClientConnected", this, [this] {
    _socket->Close();  // or it could reconnect later and replace the other client
    LobbyActionsHandlers.Invoke(&ILobbyActionsHandler::OnAnotherClientConnected);
  });
}

bool LobbySocketActions::SubscribeOnBetAndMode(std::int64_t bet, data::DominoGameMode mode) {
  // The hub receives the mode as the name of the enumerator, not as its number.
  std::string_view name = json::EnumerationOf<data::DominoGameMode>().NameOf(static_cast<int>(mode));
  return _socket->Send("SubscribeOnBetAndMode", bet, std::string(name));
}

}  // namespace client
