#pragma once

#include "client.h"
#include "data/player_profile_data.h"
#include "engine/core/scope.h"
#include "player_sign_in.h"
#include "util/atomic_bool.h"
#include "util/data_pipe.h"
#include "util/request_result.h"

namespace data {
struct CurrentPlayer;
}  // namespace data

namespace client {

class AdvertisingService;
class AnalService;
class AuthService;
class AuthorizedRestService;
class ClientSettingsService;
class CollectionsService;
class ConfigsKeeper;
class CrashReports;
class DeviceStorageService;
class IGameRoomActions;
class IPlatform;
class LobbySocketService;
class LocalNotificationsService;
class LocalizationService;
class LocalizationUpdater;
class OffersService;
class PlayerProfileService;
class PlayerProfileWatcher;
class PushNotificationsService;
class PushNotificationsUINavigator;
class RemoteConfig;
class RestService;
class ServerMethods;
class SocialSocketService;
class TarselAnalProvider;
class TechnicalWorksWatcher;
class TutorialProgressManager;
class UnfinishedStarts;

/// Leads a player from an empty screen to the lobby: finds a server, lets the player sign in, and loads what all else
/// needs. It ends with the gameplay scope, so after a ban or a reset nothing of it goes on.
class StartupRoad : public Service {
 public:
  void OnStart() override { StartupGame(); }

 private:
  void StartupGame();

  /// Nothing that fails may leave the player before a bar that stands still.
  Task<> OrShowError(Task<> step);

  Task<> Initialize();
  Task<> CheckLocalizationForUpdates();

  // What follows when the player has signed in.
  Task<> Enter(Task<std::optional<SignedIn>> signIn);
  Task<> Load(SignedIn signedIn);
  Task<RequestResultOf<data::CurrentPlayer>> GetCurrentPlayer();
  void OnNoPlayer(const RequestResult& result);
  Task<bool> LoadConfigs();
  void BeginTutorial();
  Task<> InitAfterEverythingElse(bool showAccountRestored);
  Task<> ForgetUnfinishedStarts();
  Task<> OfferTable();
  Task<> InitializePlatform();
  Task<> OpenLobby(bool showAccountRestored);

  void SetProgressState(PreloaderScreen::ProgressState state);

  Inject<IUIController> _uiController;
  Inject<PlayerSignIn> _signIn;
  Inject<AdvertisingService> _advertising;
  Inject<RestService> _rest;
  Inject<AuthorizedRestService> _authorizedRest;
  Inject<ServerMethods> _serverMethods;
  Inject<LobbySocketService> _lobbySocket;
  Inject<SocialSocketService> _socialSocket;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<CrashReports> _crashReports;
  Inject<UnfinishedStarts> _unfinishedStarts;
  Inject<CollectionsService> _collections;
  Inject<OffersService> _offers;
  Inject<ClientSettingsService> _clientSettings;
  Inject<LocalizationService> _localization;
  Inject<LocalizationUpdater> _localizationUpdater;
  Inject<DeviceStorageService> _deviceStorage;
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
  Inject<PushNotificationsUINavigator> _pushNavigator;
  Inject<LocalNotificationsService> _localNotifications;
  Inject<IGameRoomActions> _gameRoomActions;
  Ref<PreloaderScreen> _screen;
  AtomicBool _servicesInitialized;
};

}  // namespace client
