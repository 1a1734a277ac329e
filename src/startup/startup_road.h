#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "player_sign_in.h"
#include "util/atomic_bool.h"

namespace client {

class AdvertisingService;
class ConfigsKeeper;
class GameplayEvents;
class IGameRoomActions;
class IPlatform;
class LobbyServerMethods;
class LocalizationUpdater;
class PushNotificationsUINavigator;
class RemoteConfig;
class RestService;
class TechnicalWorksWatcher;
class TutorialProgressManager;
class UnfinishedStarts;

/// Leads a player from an empty screen to the lobby: finds a server, lets the player sign in, and waits for what the
/// lobby can't do without. All else is loaded by the services themselves, when they hear GameplayEvents::SignedIn. The
/// road ends with the gameplay scope, so after a ban or a reset nothing of it goes on.
class StartupRoad : public Service {
 public:
  void OnStart() override { StartupGame(); }

 private:
  void StartupGame();

  /// Nothing that fails may leave the player before a bar that stands still.
  Task<> OrShowError(Task<> step);

  Task<> Initialize();
  Task<> Enter(Task<PlayerSignIn::Answer> signIn);
  Task<bool> LoadFeatures();

  // What follows when the player has signed in.
  Task<> InitAfterEverythingElse(bool showAccountRestored);
  Task<> InitializePlatform();
  Task<> ForgetUnfinishedStarts();
  Task<> OpenLobby(bool showAccountRestored);
  Task<> OfferTable();
  Task<> GoBack();

  Inject<IUIController> _uiController;
  Inject<GameplayEvents> _events;
  Inject<PlayerSignIn> _signIn;
  Inject<AdvertisingService> _advertising;
  Inject<RestService> _rest;
  Inject<LobbyServerMethods> _lobbyServer;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<RemoteConfig> _remoteConfig;
  Inject<LocalizationUpdater> _localizationUpdater;
  Inject<UnfinishedStarts> _unfinishedStarts;
  Inject<TutorialProgressManager> _tutorialProgressManager;
  Inject<TechnicalWorksWatcher> _technicalWorksWatcher;
  Inject<IPlatform> _platform;
  Inject<PushNotificationsUINavigator> _pushNavigator;
  Inject<IGameRoomActions> _gameRoomActions;
  Ref<PreloaderScreen> _screen;
  AtomicBool _servicesInitialized;
};

}  // namespace client
