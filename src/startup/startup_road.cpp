#include "startup_road.h"

#include "client_outdated_dialog.h"
#include "data/player.h"
#include "engine/core/file.h"
#include "engine/core/random.h"
#include "engine/device/folders.h"
#include "maintenance_screen.h"
#include "net/hubs/lobby_socket_service.h"
#include "net/hubs/social_socket_service.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/methods/social_server_methods.h"
#include "net/rest/rest_service.h"
#include "net/rest/server_methods.h"
#include "preloader_screen_auth_button.h"
#include "profile/collections/collections_service.h"
#include "runtime/igame_room_actions.h"
#include "runtime/iplayer_storage_service.h"
#include "runtime/tarsel_device_info.h"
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
#include "startup_error_popup.h"
#include "ui/framework/configurable_dialog.h"

namespace client {

class LobbyScreen;

using ProgressState = PreloaderScreen::ProgressState;

namespace {

/// What an older client has kept.
struct LegacySave {
  std::string AccessToken;

  JSON(Named("AccessToken", AccessToken))
};

constexpr const char* RefusedLegacyUser = "0";  // the server has said that it belongs to nobody
constexpr const char* NoLegacyUser = "-1";

}  // namespace

void StartupRoad::ShowError() { _uiController->EnqueuePopup<StartupErrorPopup>(); }

void StartupRoad::ShowSignIn(bool isOpen) {
  if (_screen) {
    _screen->SetAuthorizationState(isOpen);
  }
}

void StartupRoad::SetProgressState(ProgressState state) {
  if (_screen) {
    _screen->SetProgressState(state);
  }
}

void StartupRoad::StartupGame() {
  _screen = _uiController->GetScreen<PreloaderScreen>();
  if (_screen) {
    _screen->GuestClicked.Add(this, [this] { core::Start(OrShowError(AuthorizeAsGuest())); });
    _screen->ProviderClicked.Add(
        this, [this](AuthProvider* provider) { core::Start(OrShowError(AuthorizeByProvider(provider))); });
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
    ShowError();
  }
}

Task<> StartupRoad::Initialize() {
  co_await _rest->ChooseHost();
  _lobbySocket->SetConnectionHost(_rest->Host());
  _socialSocket->SetConnectionHost(_rest->Host());
  if (_screen) {
    _screen->SetProviders(_authService->GetAvailableAuthProviders());
  }
  if (!co_await _configsKeeper->LoadAppConfig()) {
    ShowError();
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
  co_await SignIn(isFirstLaunch);
}

/// Not all clients ask at once.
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

Task<> StartupRoad::SignIn(bool isFirstLaunch) {
  if (std::string token = _playerStorage->Token(); !token.empty()) {
    co_await OnTokenReceived(token, _playerStorage->RefreshToken(), false);
    co_return;
  }
  std::string legacyToken = ReadLegacyToken();
  const std::string& legacyUser = _playerStorage->Saved().UsedLegacyAccessTokenUserId;
  bool isUsed =
      legacyToken == _playerStorage->UsedLegacyAccessToken() && !legacyUser.empty() && legacyUser != NoLegacyUser;
  if (!legacyToken.empty() && !isUsed) {
    co_await AuthorizeWithLegacyToken(legacyToken);
  } else if (isFirstLaunch) {
    co_await AuthorizeAsGuest();
  } else {
    ShowSignIn(true);
  }
}

/// The file belongs to the older client and stays as it is.
std::string StartupRoad::ReadLegacyToken() const {
  try {
    std::optional<std::string> text = ReadFile(_folders->data / "SaveData.json");
    if (text) {
      auto save = json::FromText<LegacySave>(*text, json::Plain);
      if (save) {
        return save->AccessToken;
      }
      LogError("SaveData.json can't be read: {0}", save.error);
    }
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
  }
  return "";
}

Task<> StartupRoad::AuthorizeAsGuest() {
  const std::string& deviceId = _deviceInfo->GetDeviceId();
  co_await (deviceId.empty() ? Authorize("guest", "guest") : Authorize("fingerprint", deviceId));
}

/// One that the server has taken or refused is not tried again at the next start.
Task<> StartupRoad::AuthorizeWithLegacyToken(std::string token) {
  auto result = co_await AskForTokens("legacy", token);
  if (result.Success()) {
    RememberLegacyToken(token, std::to_string(result.Item.PlayerId));
    co_await OnTokenReceived(result.Item.Token, result.Item.RefreshToken, result.Item.AccountRestored);
  } else if (result.IsRefusal()) {
    RememberLegacyToken(token, RefusedLegacyUser);
    ShowSignIn(true);
  } else if (result.Status == RequestStatus::RateLimitExceededWithCaptcha) {
    ShowSignIn(true);
  } else {
    ShowError();
  }
}

void StartupRoad::RememberLegacyToken(const std::string& token, const std::string& userId) {
  _playerStorage->SetUsedLegacyAccessToken(token);
  _playerStorage->Set(&data::PlayerSave::UsedLegacyAccessTokenUserId, userId);
}

Task<> StartupRoad::AuthorizeByProvider(Ref<AuthProvider> provider) {
  std::string name = provider->Name();
  Ref<PreloaderScreenAuthButton> button = _screen->FindButton(name);
  _screen->SetAuthButtonsActive(false);
  button->ShowLoader();
  _analService->LogLoginButtonClicked(name);
  auto token = co_await provider->TryGetToken();
  if (token.Success) {
    co_await Authorize(name, token.Item);
    co_return;
  }
  _uiController->EnqueueResultPopup(token);
  _analService->LogLoginFailed(name, token.Key + ": " + token.Message);
  if (_screen) {
    button->ShowError();
    _screen->SetAuthButtonsActive(true);
  }
}

Task<> StartupRoad::Authorize(std::string provider, std::string token) {
  auto result = co_await AskForTokens(provider, token);
  if (result.Success()) {
    co_await OnTokenReceived(result.Item.Token, result.Item.RefreshToken, result.Item.AccountRestored);
  } else if (result.Status == RequestStatus::RateLimitExceededWithCaptcha) {
    ShowSignIn(true);
  } else {
    ShowError();
  }
}

Task<RequestResultOf<data::TokenResponse>> StartupRoad::AskForTokens(std::string provider, std::string token) {
  SetProgressState(ProgressState::Auth);
  Ref<PreloaderScreenAuthButton> button = _screen ? _screen->FindButton(provider) : nullptr;
  if (!button) {
    ShowSignIn(false);
  }
  auto result = co_await _serverMethods->Auth->SignIn(provider, token);
  if (button && result.Success()) {
    button->ShowSuccess();
  }
  if (!result.Success() && result.Status != RequestStatus::RateLimitExceededWithCaptcha) {
    _analService->LogLoginFailed(provider, result.Reason());
    LogError("Error receiving token, error: " + result.Reason());
  }
  co_return result;
}

Task<> StartupRoad::OnTokenReceived(std::string token, std::string refreshToken, bool accountRestored) {
  ShowSignIn(false);
  _authorizedRest->SetToken(token, refreshToken);
  if (!co_await _authorizedRest->TryRefreshTokenIfNeeded()) {
    _analService->LogLoginFailed("RefreshToken", "Failed to refresh token");
    ShowError();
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
    ShowError();
    co_return;
  }
  BeginTutorial();
  co_await _tutorialProgressManager->MarkAllStepsAsCompleted();
  co_await InitAfterEverythingElse(accountRestored);
}

Task<RequestResultOf<data::CurrentPlayer>> StartupRoad::GetCurrentPlayer() {
  auto asked = _serverMethods->Social->GetPlayerProfileStatusId();
  auto player = co_await _serverMethods->Auth->GetCurrentPlayer();
  auto status = co_await asked;
  if (player.Success()) {
    _profilePipe->AcceptData(player.Item);
    _profilePipe->AcceptData(PlayerProfileStatus{status.Item});
    LogInfo("Self User: {0} [{1}]", player.Item.Name, player.Item.Id);
  } else {
    LogInfo("Failed to authorize!");
  }
  co_return player;
}

/// Only the server may send a player back to the sign-in, from where the way to an account may be lost.
void StartupRoad::OnNoPlayer(const RequestResult& result) {
  if (result.IsRefusal()) {
    ShowSignIn(true);
  } else {
    _analService->LogLoginFailed("GetCurrentPlayer", "Failed to get current player");
    ShowError();
  }
}

/// Tells whether there is what the lobby can't do without. The rest comes when it comes.
Task<bool> StartupRoad::LoadConfigs() {
  core::Start(_configsKeeper->LoadLobbyConfig());
  core::Start(_clientSettings->LoadAndApplySettings(
      {"unity_game", "unity_domino_game", "unity_sound", "unity_appearance", "unity_tutorial"}));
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
  SetProgressState(ProgressState::PlatformInit);
  co_await InitializePlatform();
  SetProgressState(ProgressState::FetchServerData);
  co_await _technicalWorksWatcher->WaitForTechnicalWorks();
  _analService->SetUserId(std::to_string(_playerProfileService->PlayerProfile().Id));
  _analService->AddProvider(*_tarselAnalProvider);
  core::Start(_pushNotifications->SendTokenToServer());
  core::Start(_localNotifications->SendUserPermissionEventIfNeeded());
  if (co_await _gameRoomActions->TryRestoreGameRoom()) {
    co_return;
  }
  SetProgressState(ProgressState::Done);
  co_await OpenLobby(showAccountRestored);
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
    ConfigurableDialog::Show(*_uiController,
                             {.HeaderTextKey = "ui.modal.title.account_restore",
                              .BodyTextKey = "ui.modal.text.account_restore",
                              .Buttons = {{.TextKey = "ui.modal.button.play"}}},
                             {.once = false});
  }
  const auto& outdated = _configsKeeper->AppConfig()->ClientOutdatedInfo;
  if (outdated && outdated->Status == data::UpdateClientStatus::SoftUpdate) {
    ClientOutdatedDialog::Show(*_uiController, *outdated);
  }
  _uiController->PushScreen<LobbyScreen>();
  if (_screen) {
    _screen->Close();
  }
}

}  // namespace client
