#include "startup_road.h"

#include "account_restored_dialog.h"
#include "client_outdated_dialog.h"
#include "data/player.h"
#include "data/player_forbid_response.h"
#include "economy/ads/advertising_service.h"
#include "engine/core/random.h"
#include "maintenance_screen.h"
#include "net/hubs/lobby_socket_service.h"
#include "net/hubs/social_socket_service.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/methods/lobby_server_methods.h"
#include "net/rest/methods/social_server_methods.h"
#include "net/rest/rest_service.h"
#include "net/rest/server_methods.h"
#include "offers/offers_service.h"
#include "players/collections/collections_service.h"
#include "runtime/igame_room_actions.h"
#include "runtime/unfinished_starts.h"
#include "services/analytics/anal_service.h"
#include "services/analytics/tarsel_anal_provider.h"
#include "services/configs/client_settings_service.h"
#include "services/configs/configs_keeper.h"
#include "services/configs/remote_config.h"
#include "services/configs/technical_works_watcher.h"
#include "services/notifications/local_notifications_service.h"
#include "services/notifications/push_notifications_service.h"
#include "services/player/player_profile_service.h"
#include "services/player/player_profile_watcher.h"
#include "services/player/tutorial_progress_manager.h"
#include "services/saves/device_storage_service.h"
#include "services/sign_in/auth_provider.h"
#include "services/sign_in/auth_service.h"
#include "services/sign_in/iplatform.h"
#include "services/texts/localization_service.h"
#include "services/texts/localization_updater.h"
#include "social/push_notifications_ui_navigator.h"
#include "ui/framework/configurable_dialog.h"

namespace client {

class LobbyScreen;

using ProgressState = PreloaderScreen::ProgressState;

void StartupRoad::SetProgressState(ProgressState state) {
  if (_screen) {
    _screen->SetProgressState(state);
  }
}

void StartupRoad::StartupGame() {
  _screen = _uiController->GetScreen<PreloaderScreen>();
  if (_screen) {
    _screen->GuestClicked.Add(this, [this] { core::Start(OrShowError(Enter(_signIn->AsGuest()))); });
    _screen->ProviderClicked.Add(
        this, [this](AuthProvider* provider) { core::Start(OrShowError(Enter(_signIn->With(provider)))); });
  }
  core::Start(OrShowError(Initialize()));
}

Task<> StartupRoad::OrShowError(Task<> step) {
  try {
    co_await step;
  } catch (const OperationCancelled&) {
    LogInfo("Initialize cancelled");
  } catch (const std::exception& failure) {
    LogError(std::string("Failed to initialize: ") + failure.what());
    _signIn->ShowError();
  }
}

Task<> StartupRoad::Initialize() {
  co_await _rest->ChooseHost();
  _lobbySocket->SetConnectionHost(_rest->Host());
  _socialSocket->SetConnectionHost(_rest->Host());
  if (_screen) {
    _screen->SetProviders(_authService->GetAvailableAuthProviders());
  }
  _advertising->StartInitialize();
  if (!co_await _configsKeeper->LoadAppConfig()) {
    _signIn->ShowError();
    co_return;
  }
  const data::AppConfig& config = *_configsKeeper->AppConfig();
  _localization->UpdateAvailableLanguages(config.Languages);
  if (config.ClientOutdatedInfo && config.ClientOutdatedInfo->Status == data::UpdateClientStatus::HardUpdate) {
    ClientOutdatedDialog::Show(*_uiController, *config.ClientOutdatedInfo);
    co_return;
  }
  bool isFirstLaunch = _deviceStorage->Value().FirstLaunch;
  if (isFirstLaunch) {
    _analService->LogFirstLaunch();
    _deviceStorage->Set(&data::DeviceSave::FirstLaunch, false);
  }
  core::Start(CheckLocalizationForUpdates());
  co_await Enter(_signIn->Remembered(isFirstLaunch));
}

/// Waits for a moment of chance first, lest all clients ask at once.
Task<> StartupRoad::CheckLocalizationForUpdates() {
  constexpr int MostSeconds = 4;
  const auto& localization = _configsKeeper->AppConfig()->Localization;
  if (!localization || !localization->Content) {
    LogInfo("No localization info in app config");
    co_return;
  }
  data::LocalizationInfo info = *localization->Content;
  co_await Delay(Random().Integer(0, MostSeconds + 1));
  co_await _localizationUpdater->TryUpdateLocalization(info);
}

Task<> StartupRoad::Enter(Task<std::optional<SignedIn>> signIn) {
  std::optional<SignedIn> player = co_await std::move(signIn);
  if (player) {
    co_await Load(*player);
  }
}

Task<> StartupRoad::Load(SignedIn signedIn) {
  _signIn->ShowButtons(false);
  _authorizedRest->SetToken(signedIn.Token, signedIn.RefreshToken);
  if (!co_await _authorizedRest->TryRefreshTokenIfNeeded()) {
    _analService->LogLoginFailed("RefreshToken", "Failed to refresh token");
    _signIn->ShowError();
    co_return;
  }
  SetProgressState(ProgressState::FetchUser);
  auto player = co_await GetCurrentPlayer();
  if (!player.Success()) {
    OnNoPlayer(player);
    co_return;
  }
  _analService->LogLoginSuccess(std::to_string(player.Item.Id));
  if (_screen) {
    _screen->SetPlayerId(player.Item.Id);
  }
  _playerProfileWatcher->Init();
  if (!co_await LoadConfigs()) {
    LogError("Couldn't fetch features config");
    _signIn->ShowError();
    co_return;
  }
  BeginTutorial();
  co_await _tutorialProgressManager->MarkAllStepsAsCompleted();
  co_await InitAfterEverythingElse(signedIn.AccountRestored);
}

Task<RequestResultOf<data::CurrentPlayer>> StartupRoad::GetCurrentPlayer() {
  auto asked = _serverMethods->Social->GetPlayerProfileStatusId();
  auto player = co_await _serverMethods->Auth->GetCurrentPlayer();
  auto status = co_await asked;
  if (player.Success()) {
    _profilePipe->AcceptData(player.Item);
    _profilePipe->AcceptData(PlayerProfileStatus{status.Item});
    _crashReports->SetUser(std::to_string(player.Item.Id));
    LogInfo("Self User: {0} [{1}]", player.Item.Name, player.Item.Id);
  } else {
    LogInfo("Failed to authorize!");
  }
  co_return player;
}

/// Only the server may send a player back to the sign-in, from where the way to an account may be lost.
void StartupRoad::OnNoPlayer(const RequestResult& result) {
  if (result.IsRefusal()) {
    _signIn->ShowButtons(true);
  } else {
    _analService->LogLoginFailed("GetCurrentPlayer", "Failed to get current player");
    _signIn->ShowError();
  }
}

/// Tells whether there is what the lobby can't do without. The rest comes when it comes.
Task<bool> StartupRoad::LoadConfigs() {
  core::Start(_configsKeeper->LoadLobbyConfig());
  core::Start(_clientSettings->LoadAndApplySettings(ClientSettingsService::KeysForStart()));
  core::Start(_authService->UpdatePlayerBindings());
  core::Start(_configsKeeper->LoadProfileConfig());
  constexpr double LongestWaitForFlags = 1;
  auto [hasFeatures, hasNotifications, first] =
      co_await WhenAll(_configsKeeper->LoadFeaturesConfig(), _configsKeeper->LoadLocalNotificationsConfig(),
                       WhenAny(_remoteConfig->Initializing(), Delay(LongestWaitForFlags)));
  core::Start(_collections->EnsurePlayerCollectionsLoaded());
  co_return hasFeatures;
}

void StartupRoad::BeginTutorial() {
  if (!_deviceStorage->Value().TutorialCompleted) {
    _deviceStorage->Set(&data::DeviceSave::TutorialCompleted, true);
    _deviceStorage->Set(&data::DeviceSave::LobbyTutorialCompleted, false);
    _deviceStorage->Set(&data::DeviceSave::GameTableExitTutorialCompleted, false);
  }
}

Task<> StartupRoad::InitAfterEverythingElse(bool showAccountRestored) {
  if (!_servicesInitialized.Claim()) {
    co_return;
  }
  core::Start(_offers->PreloadOffers());
  SetProgressState(ProgressState::PlatformInit);
  co_await InitializePlatform();
  SetProgressState(ProgressState::FetchServerData);
  co_await _technicalWorksWatcher->WaitForTechnicalWorks();
  _analService->SetUserId(std::to_string(_playerProfileService->PlayerProfile().Id));
  _analService->AddProvider(*_tarselAnalProvider);
  core::Start(_pushNotifications->SendTokenToServer());
  core::Start(_localNotifications->SendUserPermissionEventIfNeeded());
  core::Start(ForgetUnfinishedStarts());
  bool isCareful = _unfinishedStarts->IsCareful();
  if (!isCareful && co_await _gameRoomActions->TryRestoreGameRoom()) {
    _pushNotifications->ProcessStartupNotification();  // which leads nowhere from a table
    co_return;
  }
  SetProgressState(ProgressState::Done);
  co_await OpenLobby(showAccountRestored);
  if (isCareful) {
    co_await OfferTable();
  }
}

/// Whatever ends the client at every start does so before.
Task<> StartupRoad::ForgetUnfinishedStarts() {
  constexpr double SecondsToBeSure = 15;
  co_await Delay(SecondsToBeSure);
  _unfinishedStarts->Forget();
}

/// The table may be what has ended the last starts, so the player decides. Meanwhile the others wait there.
Task<> StartupRoad::OfferTable() {
  auto room = co_await _serverMethods->Lobby->GetRoomConnectionData();
  if (!room.Success() || !room.Item || _gameRoomActions->IsInGame()) {
    co_return;
  }
  auto goBack = [this] { core::Start(_gameRoomActions->TryRestoreGameRoom()); };
  ConfigurableDialog::Show(*_uiController, {.HeaderTextKey = "localnotifications.title.active_match",
                                            .BodyTextKey = "localnotifications.text.active_match",
                                            .Buttons = {{.TextKey = "ui.modal.button.play", .OnClickAction = goBack}}});
}

Task<> StartupRoad::InitializePlatform() {
  try {
    co_await _platform->Initialize();
    LogInfo("Platform initialized");
  } catch (const std::exception& failure) {
    LogError(std::string("Failed to initialize platform: ") + failure.what());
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
  co_await _pushNavigator->TryNavigateByPushNotification(_pushNotifications->ProcessStartupNotification());
  if (!_gameRoomActions->IsInGame()) {
    _uiController->PushScreen<LobbyScreen>();
  }
  if (_screen) {
    _screen->Close();
  }
}

}  // namespace client
