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
  _works = co_await _server->GetTechnicalWorks(Lifetime());
  Start(WaitUntilTechnicalWorksEnd());
  co_return _works.has_value();
}

/// Nobody waits for it, least of all who plays at a table that is well.
Task<> TechnicalWorksWatcher::Update() {
  constexpr double SecondsBetweenTries = 1;
  auto works = co_await AskUntilSuccess<std::optional<data::TechnicalWorksDataResponse>>(
      *this, SecondsBetweenTries, Lifetime(), [this] { return _server->GetTechnicalWorksRequestResult(Lifetime()); });
  OnUpdate({works.Item.has_value(), works.Item});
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
    auto works = co_await _server->GetTechnicalWorksRequestResult(Lifetime());
    if (_works && works.Success()) {
      _works = works.Item;
    }
  }
}

Task<> TechnicalWorksWatcher::Completion() {
  while (_works) {
    co_await NextFrame();
  }
}

}  // namespace client
