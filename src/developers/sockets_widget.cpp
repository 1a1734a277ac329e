/*
 * Colours a panel and writes a state name for each of three hubs. UpdateStates pairs each service
 * with its own controls and leaves the drawing to Show.
 */
#include "sockets_widget.h"

#include "engine/json/enumerator.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/lobby_socket_service.h"
#include "net/hubs/social_socket_service.h"

namespace client {

void SocketsWidget::UpdateStates() {
  Show(*_lobby, *_lobbyPanel, *_lobbyStatus);
  Show(*_social, *_socialPanel, *_socialStatus);
  Show(*_game, *_gamePanel, *_gameStatus);
}

void SocketsWidget::Show(const SocketServiceBase& hub, Box& panel, Text& status) {
  constexpr Colour Connected{0.2f, 0.25f, 0.22f, 1};
  constexpr Colour Disconnected{0.28f, 0.18f, 0.18f, 1};
  // The colour has two values, while the text gives the exact state.
  panel.SetFill(hub.IsConnected() ? Connected : Disconnected);
  status.SetText(json::NameOf(hub.ConnectionState()));
}

}  // namespace client
