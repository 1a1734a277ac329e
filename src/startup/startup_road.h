#pragma once

#include "client.h"
#include "data/player_profile_data.h"
#include "data/sign_in.h"
#include "engine/core/scope.h"
#include "preloader_screen.h"
#include "util/atomic_bool.h"
#include "util/data_pipe.h"
#include "util/request_result.h"

namespace device {
struct Folders;
}  // namespace device

namespace data {
struct CurrentPlayer;
}  // namespace data

namespace client {

class AnalService;
class AuthProvider;
class AuthService;
class AuthorizedRestService;
class ClientSettingsService;
class CollectionsService;
class ConfigsKeeper;
class DeviceStorageService;
class IGameRoomActions;
class IPlatform;
class IPlayerStorageService;
class LobbySocketService;
class LocalNotificationsService;
class LocalizationService;
class LocalizationUpdater;
class PlayerProfileService;
class PlayerProfileWatcher;
class PushNotificationsService;
class RemoteConfig;
class RestService;
class ServerMethods;
class SocialSocketService;
class TarselAnalProvider;
class TarselDeviceInfo;
class TechnicalWorksWatcher;
class TutorialProgressManager;

/// Leads a player from an empty screen to the lobby: finds a server, signs the player in and loads what all else needs.
/// It ends with the gameplay scope, so after a ban or a reset nothing of it goes on.
class StartupRoad : public Service {
 public:
  void OnStart() override { StartupGame(); }

 private:
  void StartupGame();

  /// Nothing that fails may leave the player before a bar that stands still.
  Task<> OrShowError(Task<> step);

  Task<> Initialize();
  Task<> CheckLocalizationForUpdates();

  // How the player signs in.
  Task<> SignIn(bool isFirstLaunch);
  std::string ReadLegacyToken() const;
  Task<> AuthorizeAsGuest();
  Task<> AuthorizeWithLegacyToken(std::string token);
  void RememberLegacyToken(const std::string& token, const std::string& userId);
  Task<> AuthorizeByProvider(Ref<AuthProvider> provider);
  Task<> Authorize(std::string provider, std::string token);
  Task<RequestResultOf<data::TokenResponse>> AskForTokens(std::string provider, std::string token);

  // What follows then.
  Task<> OnTokenReceived(std::string token, std::string refreshToken, bool accountRestored);
  Task<RequestResultOf<data::CurrentPlayer>> GetCurrentPlayer();
  void OnNoPlayer(const RequestResult& result);
  Task<bool> LoadConfigs();
  void BeginTutorial();
  Task<> InitAfterEverythingElse(bool showAccountRestored);
  Task<> InitializePlatform();
  Task<> OpenLobby(bool showAccountRestored);

  void ShowError();
  void ShowSignIn(bool isOpen);
  void SetProgressState(PreloaderScreen::ProgressState state);

  Inject<IUIController> _uiController;
  Inject<RestService> _rest;
  Inject<AuthorizedRestService> _authorizedRest;
  Inject<ServerMethods> _serverMethods;
  Inject<LobbySocketService> _lobbySocket;
  Inject<SocialSocketService> _socialSocket;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<CollectionsService> _collections;
  Inject<ClientSettingsService> _clientSettings;
  Inject<LocalizationService> _localization;
  Inject<LocalizationUpdater> _localizationUpdater;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<DeviceStorageService> _deviceStorage;
  Inject<device::Folders> _folders;
  Inject<TarselDeviceInfo> _deviceInfo;
  Inject<RemoteConfig> _remoteConfig;
  Inject<AuthService> _authService;
  Inject<AnalService> _analService;
  Inject<TarselAnalProvider> _tarselAnalProvider;
  Inject<DataPipe<data::PlayerProfileData>> _profilePipe;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<PlayerProfileWatcher> _playerProfileWatcher;
  Inject<TutorialProgressManager> _tutorialProgressManager;
  Inject<TechnicalWorksWatcher> _technicalWorksWatcher;
  Inject<IPlatform> _platform;
  Inject<PushNotificationsService> _pushNotifications;
  Inject<LocalNotificationsService> _localNotifications;
  Inject<IGameRoomActions> _gameRoomActions;
  Ref<PreloaderScreen> _screen;
  AtomicBool _servicesInitialized;
};

}  // namespace client
