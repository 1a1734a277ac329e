/*
 * Implements a timed refresh and the widgets that build on it. OnUpdate compares the real time
 * with the last refresh and calls the virtual UpdateStates, which reads the injected objects
 * afresh and writes their state into texts and panels.
 */
#include "debug_widgets.h"

#include <fmt/format.h>

#include "economy/offers/offers_service.h"
#include "engine/core/loop.h"
#include "engine/json/enumerator.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/lobby_socket_service.h"
#include "net/hubs/social_socket_service.h"
#include "runtime/app_runtime_config.h"

namespace client {

void DebugWidget::OnUpdate() {
  double now = Loop::Current().RealTime.Now();
  // With an interval of 0.5 and a last refresh at 10.0, a call at 10.3 does nothing and one at
  // 10.5 refreshes. The next interval counts from that call, so a late frame is not made up for.
  if (now - _lastUpdate >= _seconds) {
    _lastUpdate = now;
    UpdateStates();
  }
}

void SocketsWidget::UpdateStates() {
  Show(*_lobby, *_lobbyPanel, *_lobbyStatus);
  Show(*_social, *_socialPanel, *_socialStatus);
  Show(*_game, *_gamePanel, *_gameStatus);
}

void SocketsWidget::Show(const SocketServiceBase& hub, Box& panel, Text& status) {
  constexpr Colour Connected{0.2f, 0.25f, 0.22f, 1};
  constexpr Colour Other{0.28f, 0.18f, 0.18f, 1};
  // The colour only tells connected from not connected; the text below names the exact state.
  panel.SetFill(hub.IsConnected() ? Connected : Other);
  status.SetText(json::NameOf(hub.ConnectionState()));
}

void OffersWidget::UpdateStates() {
  auto describe = [](const OffersService::Cooldown& cooldown) {
    return fmt::format("{}/{}", cooldown.left, cooldown.whole);
  };
  _queueSize->SetText(std::to_string(_offers->QueueSize()));
  _processing->SetText(_offers->InProcessingCycle() ? "Processing" : "Idle");
  _popupCooldown->SetText(describe(_offers->PopupCooldown()));
  _cycleCooldown->SetText(describe(_offers->CycleCooldown()));
}

void GameEnvironmentWidget::UpdateStates() {
  _gameName->SetText(json::NameOf(_config->Environment().Game));
  _gameEnvironment->SetText(json::NameOf(_config->Environment().ServerEnvironment));
}

}  // namespace client
