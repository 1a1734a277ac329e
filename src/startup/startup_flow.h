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
class CrashLoopDetector;

/// Takes the player from launch to the lobby: finds a server, signs the player in, and loads the data that the lobby
/// needs. Other services load their data on GameplayEvents::SignedIn. The flow stops when the gameplay scope ends, for
/// example after a ban.
class StartupFlow : public Service {
 public:
  void OnStart() override { StartGame(); }

 private:
  void StartGame();

  /// Runs a startup step. If it throws, shows an error, so that players don't wait for a progress bar that never moves.
  Task<> RunOrShowError(Task<> step);

  Task<> Initialize();
  Task<> SignInAndEnterGame(Task<PlayerSignIn::SignInResult> signIn);
  Task<bool> PrepareFeaturesAndOffers();

  // The steps after the player has signed in.
  Task<> InitAfterEverythingElse(bool showAccountRestored);
  Task<> InitializePlatform();
  Task<> MarkStartAsSuccessful();
  Task<> OpenLobby(bool showAccountRestored);
  void ShowNotices(bool showAccountRestored);
  Task<> OfferReturnToTable();
  Task<> ReturnToTable();

  Inject<IUIController> _uiController;
  Inject<GameplayEvents> _events;
  Inject<PlayerSignIn> _signIn;
  Inject<AdvertisingService> _advertising;
  Inject<RestService> _rest;
  Inject<LobbyServerMethods> _lobbyServer;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<RemoteConfig> _remoteConfig;
  Inject<LocalizationUpdater> _localizationUpdater;
  Inject<CrashLoopDetector> _crashLoopDetector;
  Inject<TutorialProgressManager> _tutorialProgressManager;
  Inject<TechnicalWorksWatcher> _technicalWorksWatcher;
  Inject<IPlatform> _platform;
  Inject<PushNotificationsUINavigator> _pushNavigator;
  Inject<IGameRoomActions> _gameRoomActions;
  WeakRef<PreloaderScreen> _screen;
  AtomicBool _hasEnteredGame;  // so that the steps after the sign-in can't run twice
};

}  // namespace client
