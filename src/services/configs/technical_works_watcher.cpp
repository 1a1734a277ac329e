#include "technical_works_watcher.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/technical_works_methods.h"
#include "runtime/igame_room_actions.h"
#include "runtime/iui_controller.h"

namespace client {

void TechnicalWorksWatcher::OnStart() {
  _socialSocketActions->TechnicalWorksUpdated.Add(this, &TechnicalWorksWatcher::OnUpdate);
  _socialSocketActions->Connected.Add(this, &TechnicalWorksWatcher::Update);
  _socialSocketActions->Reconnected.Add(this, &TechnicalWorksWatcher::Update);
}

Task<bool> TechnicalWorksWatcher::WaitForTechnicalWorks() {
  _works = co_await _server->GetTechnicalWorks(Lifetime());
  Start(WaitUntilTechnicalWorksEnd());
  co_return _works.has_value();
}

Task<> TechnicalWorksWatcher::Update() {
  auto works = co_await _server->GetTechnicalWorks(Lifetime());
  OnUpdate({works.has_value(), works});
}

void TechnicalWorksWatcher::OnUpdate(const data::TechnicalWorksStatusData& status) {
  bool wasWorking = _works.has_value();
  _works = status.TechnicalWorksData;
  if (!status.IsEnabled) {
    _works.reset();
    if (wasWorking) {
      TechnicalWorksEnded.Raise();
    }
    return;
  }
  if (!_works) {
    _works.emplace();
  }
  Start(WaitUntilTechnicalWorksEnd());
  TechnicalWorksStarted.Raise();
  bool isPlaying = _gameRoomActions && _gameRoomActions->IsInActiveGameplayOrChecking();
  if (!isPlaying && !_uiController->IsScreenOpen<PreloaderScreen>()) {
    _uiController->PushScreen<MaintenanceScreen>();
  }
}

/// The server may forget to tell, or the hub may be closed.
Task<> TechnicalWorksWatcher::WaitUntilTechnicalWorksEnd() {
  AtomicBool::Run run(_isWaiting);
  while (run && _works) {
    co_await Delay(SecondsBetweenQuestions);
    if (_works) {
      _works = co_await _server->GetTechnicalWorks(Lifetime());
    }
  }
}

Task<> TechnicalWorksWatcher::Completion() {
  while (_works) {
    co_await NextFrame();
  }
}

}  // namespace client
