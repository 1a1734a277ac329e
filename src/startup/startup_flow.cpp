#include "startup_flow.h"

#include "account_restored_dialog.h"
#include "client_outdated_dialog.h"
#include "economy/ads/advertising_service.h"
#include "maintenance_screen.h"
#include "net/rest/methods/lobby_server_methods.h"
#include "net/rest/rest_service.h"
#include "runtime/crash_loop_detector.h"
#include "runtime/gameplay_events.h"
#include "runtime/igame_room_actions.h"
#include "services/configs/configs_keeper.h"
#include "services/configs/remote_config.h"
#include "services/configs/technical_works_watcher.h"
#include "services/player/tutorial_progress_manager.h"
#include "services/sign_in/auth_provider.h"
#include "services/sign_in/iplatform.h"
#include "services/texts/localization_updater.h"
#include "social/push_notifications_ui_navigator.h"
#include "ui/framework/configurable_dialog.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

class LobbyScreen;

using ProgressState = PreloaderScreen::ProgressState;

void StartupFlow::StartGame() {
  _screen = _uiController->GetScreen<PreloaderScreen>();
  if (_screen) {
    _screen->GuestClicked.Add(this, [this] { Start(RunOrShowError(SignInAndEnterGame(_signIn->SignInAsGuest()))); });
    _screen->ProviderClicked.Add(this, [this](AuthProvider* provider) {
      Start(RunOrShowError(SignInAndEnterGame(_signIn->SignInWith(provider))));
    });
  }
  Start(RunOrShowError(Initialize()));
}

Task<> StartupFlow::RunOrShowError(Task<> step) {
  try {
    co_await step;
  } catch (const OperationCancelled&) {
    LogInfo("Initialize cancelled");
  } catch (const std::exception& exception) {
    LogError("Failed to initialize: {0}", exception.what());
    _signIn->ShowError();
  }
}

Task<> StartupFlow::Initialize() {
  co_await _signIn->OpenSecrets();
  co_await EndOfFrame();  // by then, Fingerprint usually has the device id, which every request sends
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
  co_await SignInAndEnterGame(_signIn->SignInAutomatically());
}

Task<> StartupFlow::SignInAndEnterGame(Task<PlayerSignIn::SignInResult> signIn) {
  PlayerSignIn::SignInResult tokens = co_await std::move(signIn);
  if (!tokens || !co_await _signIn->LoadPlayer(*tokens)) {
    co_return;
  }
  if (!co_await PrepareFeaturesAndOffers()) {
    LogError("Couldn't fetch features config");
    _signIn->ShowError();
    co_return;
  }
  bool isFirstSignIn = _hasEnteredGame.Claim();
  if (isFirstSignIn) {
    co_await InitAfterEverythingElse(tokens->AccountRestored);
  }
}

/// Loads the feature configuration. Returns false if that fails. Also marks the tutorial as completed and waits for the
/// remote config, because the offers depend on both, but continues without them after a few seconds.
Task<bool> StartupFlow::PrepareFeaturesAndOffers() {
  constexpr double MaxTutorialWaitSeconds = 5;
  constexpr double MaxFlagsWaitSeconds = 1;
  auto [hasFeatures, tutorial, flags] =
      co_await WhenAll(_configsKeeper->LoadFeaturesConfig(),
                       WhenAny(_tutorialProgressManager->MarkAllStepsAsCompleted(), Delay(MaxTutorialWaitSeconds)),
                       WhenAny(_remoteConfig->WaitUntilInitialized(), Delay(MaxFlagsWaitSeconds)));
  co_return hasFeatures;
}

/// Ends the startup: lets all services load the player's data, then returns to the player's table or opens the lobby.
Task<> StartupFlow::InitAfterEverythingElse(bool showAccountRestored) {
  _events->SignedIn.Raise();
  _signIn->ShowProgress(ProgressState::PlatformInit);
  co_await InitializePlatform();
  _signIn->ShowProgress(ProgressState::FetchServerData);
  co_await _technicalWorksWatcher->WaitForTechnicalWorks();  // only loads the status; OpenLobby() waits for the end
  Start(MarkStartAsSuccessful());
  bool isSafeMode = _crashLoopDetector->IsSafeMode();
  OperationResult result = isSafeMode ? OperationResult() : co_await _gameRoomActions->TryRestoreGameRoom();
  if (result.Success) {
    co_await _pushNavigator->FollowStartupNotification();  // only discards the notification, because a table is open
    co_return;
  }
  _signIn->ShowProgress(ProgressState::Done);
  co_await OpenLobby(showAccountRestored);
  if (isSafeMode || result.Key == ResultKeys::ServerError) {
    co_await OfferReturnToTable();
  }
}

/// Marks the launch as successful after a delay. If something crashes the client on every launch, the crash happens
/// before that.
Task<> StartupFlow::MarkStartAsSuccessful() {
  constexpr double StableRunSeconds = 15;
  co_await Delay(StableRunSeconds);
  _crashLoopDetector->Reset();
}

/// Asks whether the player wants to return to their table. Doesn't reopen it automatically, because the table may have
/// caused the recent crashes, or its server may be temporarily down.
Task<> StartupFlow::OfferReturnToTable() {
  auto room = co_await RetryUntilSuccess(*this, [this] { return _lobbyServer->GetRoomConnectionData(); });
  if (!room.Item || _gameRoomActions->IsInGame()) {
    co_return;
  }
  if (auto* notice = _uiController->GetScreen<ClientOutdatedDialog>()) {  // the dialog below would replace it
    notice->Closed.Add(this, &StartupFlow::OfferReturnToTable);
    co_return;
  }
  auto returnToTable = [this] { Start(ReturnToTable()); };
  ConfigurableDialog::Show(*_uiController,
                           {.HeaderTextKey = "localnotifications.title.active_match",
                            .BodyTextKey = "localnotifications.text.active_match",
                            .Buttons = {{.TextKey = "ui.modal.button.play", .OnClickAction = returnToTable}}});
}

Task<> StartupFlow::ReturnToTable() {
  OperationResult result = co_await _gameRoomActions->TryRestoreGameRoom();
  if (result.Key == ResultKeys::ServerError) {
    co_await OfferReturnToTable();
  }
}

Task<> StartupFlow::InitializePlatform() {
  try {
    co_await _platform->Initialize();
    LogInfo("Platform initialized");
  } catch (const std::exception& exception) {
    LogError("Failed to initialize platform: {0}", exception.what());
  }
}

Task<> StartupFlow::OpenLobby(bool showAccountRestored) {
  if (_technicalWorksWatcher->TechnicalWorks()) {
    _uiController->PushScreen<MaintenanceScreen>();
    co_await _technicalWorksWatcher->Completion();
  }
  Task<> notificationTask = _pushNavigator->FollowStartupNotification();
  bool isLobbyOpen = _uiController->IsScreenOpen<LobbyScreen>();  // a notification about a chat opens it immediately
  if (!isLobbyOpen) {
    co_await notificationTask;  // it may open a table instead
  }
  if (!_gameRoomActions->IsInGame()) {
    _uiController->PushScreen<LobbyScreen>();
    ShowNotices(showAccountRestored);
  }
  co_await NextFrame();  // the first frame of the lobby is slow and would skip most of the fade
  if (_screen) {
    _screen->CloseAndBlockTaps();
  }
  co_await notificationTask;  // before OfferReturnToTable(), because opening a chat would close its dialog
}

/// Opens dialogs in front of the lobby. Call this when the lobby is already open, because it holds back its mail and
/// offers only for views that open after it.
void StartupFlow::ShowNotices(bool showAccountRestored) {
  if (showAccountRestored) {
    _uiController->PushScreen<AccountRestoredDialog>();
  }
  const auto& outdatedInfo = _configsKeeper->AppConfig()->ClientOutdatedInfo;
  if (outdatedInfo && outdatedInfo->Status == data::UpdateClientStatus::SoftUpdate) {
    ClientOutdatedDialog::Show(*_uiController, *outdatedInfo);
  }
}

}  // namespace client
