#include "register_services.h"

#include "anal_service.h"
#include "client_settings_service.h"
#include "configs_keeper.h"
#include "device_storage_service.h"
#include "engine/device/facts.h"
#include "engine/device/notifications.h"
#include "firebase_anal_provider.h"
#include "json_storages_manager.h"
#include "local_notifications_service.h"
#include "localization_service.h"
#include "localization_updater.h"
#include "player_profile_service.h"
#include "player_storage_service.h"
#include "presets_service.h"
#include "push_notifications_service.h"
#include "remote_config.h"
#include "runtime/app_runtime_config.h"
#include "sounds_and_vibrations.h"
#include "tarsel_anal_provider.h"

namespace client {

void RegisterCoreServices(Scope& scope, const AppRuntimeConfig& config, const std::filesystem::path& assets) {
  bool isDomino = config.Environment().Game == Game::Domino;
  if (isDomino) {
    scope.Singleton<DominoPlayerStorageService>().As<IPlayerStorageService>().As<JsonStorage>();
  } else {
    scope.Singleton<QuarnPlayerStorageService>().As<IPlayerStorageService>().As<JsonStorage>();
  }
  scope.Singleton<DeviceStorageService>().As<JsonStorage>();
  scope.Singleton<JsonStoragesManager>();
  scope.Singleton<PresetsService>(assets / "presets").As<ILogPriorities>();
  scope.Singleton<GameSpecificPresetsService>(assets / "presets", std::string(isDomino ? "domino" : "quarn"));
  scope.Singleton<LocalizationService>(assets / "terms/terms.csv");
  scope.Singleton<LocalizationUpdater>();
  scope.Singleton<SoundsAndVibrations>();
  scope.Singleton<DataPipe<data::PlayerProfileData>>();
  scope.Singleton<PlayerProfileService>();
  scope.Singleton<AnalService>();
  scope.Singleton<FirebaseAnalProvider>();
}

void RegisterGameplayServices(Scope& scope, const AppRuntimeConfig& config) {
  std::string region = device::Facts::Read().region;
  if (config.Environment().Game == Game::Domino) {
    scope.Singleton<DominoConfigsKeeper>(region).As<ConfigsKeeper>();
    scope.Singleton<DominoClientSettingsService>().As<ClientSettingsService>();
  } else {
    scope.Singleton<QuarnConfigsKeeper>(region).As<ConfigsKeeper>();
    scope.Singleton<QuarnClientSettingsService>().As<ClientSettingsService>();
  }
  scope.Singleton<TarselAnalProvider>();
  scope.Singleton<PushNotificationsService>();
  scope.Singleton<RemoteConfig>();
  scope.Singleton<device::Notifications>();
  scope.Singleton<LocalNotificationsService>();
}

}  // namespace client
