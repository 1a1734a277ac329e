#include "startup_road.h"

#include "account_restored_dialog.h"
#include "client_outdated_dialog.h"
#include "economy/ads/advertising_service.h"
#include "maintenance_screen.h"
#include "net/rest/methods/lobby_server_methods.h"
#include "net/rest/rest_service.h"
#include "runtime/gameplay_events.h"
#include "runtime/igame_room_actions.h"
#include "runtime/unfinished_starts.h"
#include "services/configs/configs_keeper.h"
#include "services/configs/remote_config.h"
#include "services/configs/technical_works_watcher.h"
#include "services/player/tutorial_progress_manager.h"
#include "services/sign_in/auth_provider.h"
#include "services/sign_in/iplatform.h"
#include "services/texts/localization_updater.h"
#include "social/push_notifications_ui_navigator.h"
#include "ui/framework/configurable_dialog.h"
#include "util/task_helper.h"

namespace client {

class LobbyScreen;

using ProgressState = PreloaderScreen::ProgressState;

void StartupRoad::StartupGame() {
  _screen = _uiController->GetScreen<PreloaderScreen>();
  if (_screen) {
    _screen->GuestClicked.Add(this, [this] { Start(OrShowError(Enter(_signIn->AsGuest()))); });
    _screen->ProviderClicked.Add(
        this, [this](AuthProvider* provider) { Start(OrShowError(Enter(_signIn->With(provider)))); });
  }
  Start(OrShowError(Initialize()));
}

Task<> StartupRoad::OrShowError(Task<> step) {
  try {
    co_await step;
  } catch (const OperationCancelled&) {
    LogInfo("Initialize cancelled");
  } catch (const std::exception& failure) {
    LogError("Failed to initialize: {0}", failure.what());
    _signIn->ShowError();
  }
}

Task<> StartupRoad::Initialize() {
  co_await _rest->ChooseHost();
  _advertising->StartInitialize();
  if (!co_await _configsKeeper->LoadAppConfig()) {
    _signIn->ShowError();
    co_return;
  }
  const data::AppConfig& config = *_configsKeeper->AppConfig();
  if (config.ClientOutdatedInfo && config.ClientOutdatedInfo->Status == data::UpdateClientStatus::HardUpdate) {
    ClientOutdatedDialog::Show(*_uiController, *config.ClientOutdatedInfo);
    co_return;
  }
  Start(_localizationUpdater->CheckForUpdates(config.Localization));
  co_await Enter(_signIn->Remembered());
}

Task<> StartupRoad::Enter(Task<PlayerSignIn::Answer> signIn) {
  PlayerSignIn::Answer tokens = co_await std::move(signIn);
  if (!tokens || !co_await _signIn->LoadPlayer(*tokens)) {
    co_return;
  }
  if (!co_await LoadFeatures()) {
    LogError("Couldn't fetch features config");
    _signIn->ShowError();
    co_return;
  }
  if (_servicesInitialized.Claim()) {
    co_await InitAfterEverythingElse(tokens->AccountRestored);
  }
}

/// Tells whether the features are there. What the player is offered depends on the tutorial, and on the flags of the
/// store. Both may come too late.
Task<bool> StartupRoad::LoadFeatures() {
  constexpr double LongestWaitForTutorial = 5;
  constexpr double LongestWaitForFlags = 1;
  auto [hasFeatures, tutorial, flags] =
      co_await WhenAll(_configsKeeper->LoadFeaturesConfig(),
                       WhenAny(_tutorialProgressManager->MarkAllStepsAsCompleted(), Delay(LongestWaitForTutorial)),
                       WhenAny(_remoteConfig->Initializing(), Delay(LongestWaitForFlags)));
  co_return hasFeatures;
}

Task<> StartupRoad::InitAfterEverythingElse(bool showAccountRestored) {
  _events->SignedIn.Raise();
  _signIn->ShowProgress(ProgressState::PlatformInit);
  co_await InitializePlatform();
  _signIn->ShowProgress(ProgressState::FetchServerData);
  co_await _technicalWorksWatcher->WaitForTechnicalWorks();
  Start(ForgetUnfinishedStarts());
  bool isCareful = _unfinishedStarts->IsCareful();
  if (!isCareful && co_await _gameRoomActions->TryRestoreGameRoom()) {
    co_await _pushNavigator->FollowStartupNotification();  // which leads nowhere from a table
    co_return;
  }
  bool isMissed = isCareful || _gameRoomActions->HasMissedTable();  // before a push leads elsewhere
  _signIn->ShowProgress(ProgressState::Done);
  co_await OpenLobby(showAccountRestored);
  if (isMissed) {
    co_await OfferTable();
  }
}

/// This start has gone well once the client has run for a while: what ends it at each start does so sooner.
Task<> StartupRoad::ForgetUnfinishedStarts() {
  constexpr double SecondsToBeSure = 15;
  co_await Delay(SecondsToBeSure);
  _unfinishedStarts->Forget();
}

/// The table may be what has ended the last starts, or its server may be back soon. So the player decides. Meanwhile
/// the others wait there.
Task<> StartupRoad::OfferTable() {
  constexpr double SecondsBetweenTries = 5;
  auto room = co_await AskUntilSuccess<std::optional<data::RoomConnectionData>>(
      *this, SecondsBetweenTries, Lifetime(), [this] { return _lobbyServer->GetRoomConnectionData(); });
  if (!room.Item || _gameRoomActions->IsInGame()) {
    co_return;
  }
  if (auto* notice = _uiController->GetScreen<ClientOutdatedDialog>()) {  // whose place the offer would take
    notice->Closed.Add(this, &StartupRoad::OfferTable);
    co_return;
  }
  auto goBack = [this] { Start(GoBack()); };
  ConfigurableDialog::Show(*_uiController, {.HeaderTextKey = "localnotifications.title.active_match",
                                            .BodyTextKey = "localnotifications.text.active_match",
                                            .Buttons = {{.TextKey = "ui.modal.button.play", .OnClickAction = goBack}}});
}

Task<> StartupRoad::GoBack() {
  if (!co_await _gameRoomActions->TryRestoreGameRoom() && _gameRoomActions->HasMissedTable()) {
    co_await OfferTable();
  }
}

Task<> StartupRoad::InitializePlatform() {
  try {
    co_await _platform->Initialize();
    LogInfo("Platform initialized");
  } catch (const std::exception& failure) {
    LogError("Failed to initialize platform: {0}", failure.what());
  }
}

Task<> StartupRoad::OpenLobby(bool showAccountRestored) {
  if (_technicalWorksWatcher->TechnicalWorks()) {
    _uiController->PushScreen<MaintenanceScreen>();
    co_await _technicalWorksWatcher->Completion();
  }
  if (showAccountRestored) {
    _uiController->PushScreen<AccountRestoredDialog>();
  }
  const auto& outdated = _configsKeeper->AppConfig()->ClientOutdatedInfo;
  if (outdated && outdated->Status == data::UpdateClientStatus::SoftUpdate) {
    ClientOutdatedDialog::Show(*_uiController, *outdated);
  }
  Task<> push = _pushNavigator->FollowStartupNotification();
  if (!_uiController->IsScreenOpen<LobbyScreen>()) {  // else a chat is on its way there
    co_await push;
  }
  if (!_gameRoomActions->IsInGame()) {
    _uiController->PushScreen<LobbyScreen>();
  }
  co_await NextFrame();  // the first one with the lobby takes long, and most of the fading would be over in it
  if (_screen) {
    _screen->CloseSuddenly();
  }
  co_await push;  // a chat closes what lies over the lobby, which would take an offered table away
}

}  // namespace client
