#include "technical_works_watcher.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/technical_works_methods.h"
#include "runtime/igame_room_actions.h"
#include "runtime/iui_controller.h"
#include "util/task_helper.h"

namespace client {

void TechnicalWorksWatcher::OnStart() {
  _socialSocketActions->TechnicalWorksUpdated.Add(this, &TechnicalWorksWatcher::OnUpdate);
  _socialSocketActions->Connected.Add(this, &TechnicalWorksWatcher::Update);
  _socialSocketActions->Reconnected.Add(this, &TechnicalWorksWatcher::Update);
}

Task<bool> TechnicalWorksWatcher::WaitForTechnicalWorks() {
  _maintenance = co_await _server->GetTechnicalWorks(Lifetime());
  Start(PollUntilMaintenanceEnds());
  co_return _maintenance.has_value();
}

/// Loads the maintenance status, and retries in the background. Doesn't use GetTechnicalWorks, because that could show
/// a connection popup during a game.
Task<> TechnicalWorksWatcher::Update() {
  constexpr double RetrySeconds = 1;
  auto maintenance = co_await RetryUntilSuccess<std::optional<data::TechnicalWorksDataResponse>>(
      *this, RetrySeconds, Lifetime(), [this] { return _server->GetTechnicalWorksRequestResult(Lifetime()); });
  OnUpdate({maintenance.Item.has_value(), maintenance.Item});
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
    co_await Delay(PollIntervalSeconds);
    auto response = co_await _server->GetTechnicalWorksRequestResult(Lifetime());
    if (_maintenance && response.Success()) {
      _maintenance = response.Item;
    }
  }
}

Task<> TechnicalWorksWatcher::Completion() {
  while (_maintenance) {
    co_await Delay(0.1);  // not NextFrame(), which would keep an idle client at the full frame rate
  }
}

}  // namespace client
