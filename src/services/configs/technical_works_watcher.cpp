#include "technical_works_watcher.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/technical_works_methods.h"
#include "runtime/igame_room_actions.h"
#include "runtime/iui_controller.h"

namespace client {

/// Doesn't use GetTechnicalWorks for refreshes, because that could show a connection popup during a game.
TechnicalWorksWatcher::TechnicalWorksWatcher()
    : _refresher([this] { return _server->GetTechnicalWorksRequestResult(); },
                 [this](const auto& response) { OnUpdate({response.Item.has_value(), response.Item}); }) {}

void TechnicalWorksWatcher::OnStart() {
  _socialSocketActions->TechnicalWorksUpdated.Add(this, [this](const data::TechnicalWorksStatusData& status) {
    if (status.IsEnabled) {
      OnUpdate(status);
    } else {
      Start(_refresher.RefreshAfterRandomDelay());  // at a random time, or all clients would load the lobby at once
    }
  });
  _refresher.RefreshOn(_socialSocketActions->Connected, _socialSocketActions->Reconnected);
}

Task<bool> TechnicalWorksWatcher::WaitForTechnicalWorks() {
  _maintenance = co_await _server->GetTechnicalWorks(Lifetime());
  Start(PollUntilMaintenanceEnds());
  co_return _maintenance.has_value();
}

void TechnicalWorksWatcher::OnUpdate(const data::TechnicalWorksStatusData& status) {
  if (!status.IsEnabled) {
    bool wasUnderMaintenance = _maintenance.has_value();
    _maintenance.reset();
    if (wasUnderMaintenance) {
      TechnicalWorksEnded.Raise();
    }
    return;
  }
  _maintenance = status.TechnicalWorksData.value_or(data::TechnicalWorksDataResponse());
  Start(PollUntilMaintenanceEnds());
  TechnicalWorksStarted.Raise();
  bool isPlaying = _gameRoomActions && _gameRoomActions->IsInActiveGameplayOrChecking();
  bool isStartingUp = _uiController->IsScreenOpen<PreloaderScreen>();  // StartupFlow then shows the screen
  if (!isPlaying && !isStartingUp) {
    _uiController->PushScreen<MaintenanceScreen>();
  }
}

/// Polls the server until the maintenance is over, because the server's notification about this may get lost.
Task<> TechnicalWorksWatcher::PollUntilMaintenanceEnds() {
  AtomicBool::Guard guard(_isPolling);
  if (!guard) {
    co_return;  // already polling
  }
  while (_maintenance) {
    co_await RandomSafeDelay(MinPollSeconds, MaxPollSeconds);  // random, because it began for all clients at once
    auto response = co_await _server->GetTechnicalWorksRequestResult(Lifetime());
    if (_maintenance && response.Success()) {
      _maintenance = response.Item;  // empty when it is over, which also ends Completion()
    }
  }
}

Task<> TechnicalWorksWatcher::Completion() {
  while (_maintenance) {
    co_await Delay(0.1);  // not NextFrame(), which would keep an idle client at the full frame rate
  }
}

}  // namespace client
