/*
 * Fills the dependency scope in two stages: first storage, configs, texts, sound and the profile,
 * then settings sync, sign-in, the platform and the services that build on them. In both stages,
 * VisitGame passes a tag for the current game, and the tag's type selects an overload that binds
 * shared interfaces to that game's classes. Code that asks for such an interface therefore doesn't
 * need to check which game is running.
 */
#include "register_services.h"

#include "analytics/anal_service.h"
#include "analytics/firebase_anal_provider.h"
#include "analytics/logging_anal_provider.h"
#include "analytics/tarsel_anal_provider.h"
#include "configs/configs_keeper.h"
#include "configs/debug_proxy_settings.h"
#include "configs/lobby_config_updater.h"
#include "configs/presets_service.h"
#include "configs/remote_config.h"
#include "configs/technical_works_watcher.h"
#include "engine/device/device_info.h"
#include "engine/device/folders.h"
#include "engine/device/notifications.h"
#include "engine/device/preferences.h"
#include "engine/sound/player.h"
#include "notifications/local_notifications_service.h"
#include "notifications/push_notifications_service.h"
#include "pictures/avatars_loader_with_cache.h"
#include "pictures/collections_loader_with_cache.h"
#include "player/game_screen_tutorial_processor.h"
#include "player/player_profile_service.h"
#include "player/player_profile_watcher.h"
#include "player/tutorial_progress_manager.h"
#include "runtime/tarsel_device_info.h"
#include "runtime/visit_game.h"
#include "saves/client_settings_service.h"
#include "saves/device_storage_service.h"
#include "saves/player_storage_service.h"
#include "sign_in/auth_providers.h"
#include "sign_in/auth_service.h"
#include "sign_in/deep_links_service.h"
#include "sign_in/google_play_games.h"
#include "sign_in/platforms.h"
#include "sounds/sounds_and_vibrations.h"
#include "texts/localization_service.h"
#include "texts/localization_updater.h"

namespace client {

namespace {

// The tag parameter is unnamed because only its type matters. Both overloads must bind the same
// interfaces, since shared code such as ClientSettingsService injects IPlayerStorageService for
// either game.
void RegisterSaves(Scope& scope, data::QuarnGame) {
  scope.Singleton<QuarnPlayerStorageService>().As<IPlayerStorageService>();
  scope.Singleton<QuarnConfigsKeeper>().As<ConfigsKeeper>();
}

void RegisterSaves(Scope& scope, data::DominoGame) {
  scope.Singleton<DominoPlayerStorageService>().As<IPlayerStorageService>();
  scope.Singleton<DominoConfigsKeeper>().As<ConfigsKeeper>();
}

}  // namespace

void RegisterCoreServices(Scope& scope, const device::Folders& folders, const std::filesystem::path& assets,
                          const std::filesystem::path& sounds) {
  scope.Singleton<device::Folders>(folders);
  scope.Singleton<device::Preferences>(folders.data);
  scope.Singleton<sound::Player>(sounds);
  // The region is read right here, during registration, and the singleton receives the finished
  // value.
  scope.Singleton<TarselDeviceInfo>(device::DeviceInfo::Read().region);
  // The lambda names its template parameter so that it can read the static Game::Route.
  // GameSpecificPresetsService gets the same folder as PresetsService below, plus this route.
  VisitGame(scope, [&]<class Game>(Game game) {
    RegisterSaves(scope, game);
    scope.Singleton<GameSpecificPresetsService>(assets / "presets", std::string(Game::Route));
  });
  scope.Singleton<DeviceStorageService>();
  scope.Singleton<PresetsService>(assets / "presets").As<ILogPriorities>();
  scope.Singleton<LocalizationService>(assets / "terms/terms.csv");
  scope.Singleton<LocalizationUpdater>();
  scope.Singleton<SoundsAndVibrations>();
  // PlayerProfileService registers its handlers on this pipe in its constructor, so data passed to
  // the pipe can reach the profile only after that service has been created.
  scope.Singleton<DataPipe<data::PlayerProfileData>>();
  scope.Singleton<PlayerProfileService>();
  scope.Singleton<AnalService>();
  scope.Singleton<LoggingAnalProvider>();
  scope.Singleton<FirebaseAnalProvider>();
  scope.Singleton<DebugProxySettings>();
}

namespace {

// Only this game adds sign-in providers of its own. They are registered before RegisterSignIn
// runs, so players see them ahead of the Apple and Google Play ones.
void RegisterGame(Scope& scope, data::QuarnGame) {
  scope.Singleton<QuarnClientSettingsService>().As<ClientSettingsService>();
  scope.Singleton<VkAuthProvider>().As<AuthProvider>();
  scope.Singleton<OkAuthProvider>().As<AuthProvider>();
}

// DominoClientSettingsService is registered only for this game, which is why
// GameScreenTutorialProcessor injects it as optional and checks it before use.
void RegisterGame(Scope& scope, data::DominoGame) {
  scope.Singleton<DominoClientSettingsService>().As<ClientSettingsService>();
}

/// Registers the sign-in providers that both games have. Must be called after RegisterGame, because players see the
/// providers in the order of registration, and the game's own providers come first.
void RegisterSignIn(Scope& scope) {
  // These two are not registered as AuthProvider, so they add no entries to the list of providers
  // that players see.
  scope.Singleton<VKIDAuth>();
  scope.Singleton<GooglePlayGames>();
  scope.Singleton<AppleAuthProvider>().As<AuthProvider>();
  scope.Singleton<GooglePlayAuthProvider>().As<AuthProvider>();
  scope.Singleton<AuthService>();
}

// Binds IPlatform to one implementation; None shares the portal's. There is no default case, so a
// new BuildPlatform value needs a case here, or IPlatform stays unregistered for it.
void RegisterPlatform(Scope& scope, BuildPlatform platform) {
  switch (platform) {
    case BuildPlatform::None:
    case BuildPlatform::AndroidPortal:
      scope.Singleton<PortalPlatform>().As<IPlatform>();
      break;
    case BuildPlatform::AndroidGooglePlay:
      scope.Singleton<GooglePlayPlatform>().As<IPlatform>();
      break;
    case BuildPlatform::AndroidRustore:
      scope.Singleton<RuStorePlatform>().As<IPlatform>();
      break;
    case BuildPlatform::IosAppStore:
      scope.Singleton<AppStorePlatform>().As<IPlatform>();
      break;
  }
}

}  // namespace

void RegisterGameplayServices(Scope& scope) {
  VisitGame(scope, [&](auto game) { RegisterGame(scope, game); });
  scope.Singleton<PlayerProfileWatcher>();
  scope.Singleton<GameScreenTutorialProcessor>();
  scope.Singleton<DeepLinksService>();
  RegisterSignIn(scope);
  // The config is resolved at once, while registration is still going on, so AppRuntimeConfig must
  // already be available in the scope.
  RegisterPlatform(scope, scope.Get<AppRuntimeConfig>().Profile().BuildPlatform);
  scope.Singleton<AvatarsLoaderWithCache>().As<IAvatarsLoader>();
  scope.Singleton<ImagesLoader>();
  scope.Singleton<CollectionsImagesLoader>();
  scope.Singleton<CollectionsAnimationsLoader>();
  scope.Singleton<CollectionsLoaderWithCache>().As<ICollectionsLoader>();
  scope.Singleton<TutorialProgressManager>();
  scope.Singleton<TechnicalWorksWatcher>();
  scope.Singleton<LobbyConfigUpdater>();
  // Unlike the logging and Firebase providers, this one belongs to the gameplay scope and lives
  // only as long as it does.
  scope.Singleton<TarselAnalProvider>();
  scope.Singleton<PushNotificationsService>();
  scope.Singleton<RemoteConfig>();
  // device::Folders comes from RegisterCoreServices, so that function has to run before this one.
  scope.Singleton<device::Notifications>(scope.Get<device::Folders>().data);
  scope.Singleton<LocalNotificationsService>();
}

}  // namespace client
