/*
 * Fills the outer scopes of the client and starts it. The services of the device are registered
 * apart from the core ones, because only they survive a reset. The core holds the network, the
 * views of the features and the GameplayScope service, which creates the scope for the remaining
 * services when it begins. RunApplication comes last, because it resolves services that must be
 * registered by then.
 */
#include "core_scope.h"

#include "competitions/register_competitions.h"
#include "developers/register_developers.h"
#include "economy/register_economy.h"
#include "engine/core/file.h"
#include "engine/core/random.h"
#include "engine/device/deep_links.h"
#include "engine/device/file_picker.h"
#include "engine/device/native_bridge.h"
#include "engine/device/protected_store.h"
#include "engine/device/vibration.h"
#include "engine/net/network.h"
#include "engine/scene/live_reload.h"
#include "game/screens/register_screens.h"
#include "gameplay_scope.h"
#include "lobby/register_lobby.h"
#include "net/rest/register_rest.h"
#include "net/rest/rest_http_client.h"
#include "offers/register_offers.h"
#include "players/badge/register_badge.h"
#include "players/collections/register_collections.h"
#include "profile/dialogs/register_dialogs.h"
#include "profile/photos/register_photos.h"
#include "runtime/app_runtime_config.h"
#include "runtime/application_memory_watcher.h"
#include "runtime/fingerprint.h"
#include "runtime/frame_rate.h"
#include "runtime/google_services_checker.h"
#include "runtime/main_thread_dispatcher.h"
#include "runtime/time_service.h"
#include "runtime/user_agent.h"
#include "services/analytics/crash_reports_sender.h"
#include "services/register_services.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "social/mail/register_mail.h"
#include "social/register_social.h"
#include "startup/preloader_screen.h"
#include "startup/register_startup.h"
#include "ui/register_ui.h"

namespace client {

namespace {

/// Returns the id that identifies this device to servers before the player signs in. If the id can't be saved, the
/// client creates a new one at every launch.
std::string LoadOrCreatePublicId(const device::Folders& folders) {
  std::filesystem::path path = folders.data / "public-id";
  try {
    // No content and empty content both mean that there is no id yet.
    std::string id = ReadFile(path).value_or("");
    if (id.empty()) {
      id = NewId();
      WriteFile(path, id);
    }
    return id;
  } catch (const std::exception&) {
    // Also reached if the new id can't be written. That id is then dropped, and the caller gets
    // another one.
    LogException(std::current_exception());
    return NewId();
  }
}

}  // namespace

void RegisterDevice(Scope& scope, const device::Folders& folders) {
  scope.Singleton<device::ProtectedStore>(folders.data, folders.otherGameData);  // guests have one id for both games
  scope.Singleton<device::DeepLinks>();
  scope.Singleton<device::Vibration>();
  // Registered under their interfaces, so that other code can ask for a NativeBridge or a
  // FilePicker without naming the desktop classes.
  scope.Singleton<device::DesktopBridge>().As<device::NativeBridge>();
  scope.Singleton<device::DesktopFilePicker>().As<device::FilePicker>();
  scope.Singleton<Fingerprint>();
  scope.Singleton<GoogleServicesChecker>();
}

void RegisterCore(Scope& scope, const AppRuntimeConfig& config, const device::Folders& folders,
                  const device::Screen& screen, ApplicationServices::Callbacks callbacks) {
  RegisterUiCore(scope, {"assets", "templates"}, "made/pictures");
  if (config.Profile().IsLocal) {
    scope.Singleton<LiveReload>();
  }
  scope.Singleton<ApplicationServices>(std::move(callbacks)).As<IApplicationServices>();
  // RunApplication and ApplicationServices ask for the interface, so As is needed here.
  scope.Singleton<GameplayScope>().As<IGameplayScope>();
  scope.Singleton<TimeService>();
  // A client that is already registered takes precedence, and then no public id is loaded or
  // created either.
  if (!scope.Find<net::HttpClient>()) {  // tests use a network of their own
    // The public id and the screen go into the user agent, which becomes part of the HTTP
    // settings.
    RegisterNetwork(scope, MakeHttpSettings(config, GenerateUserAgent(LoadOrCreatePublicId(folders), screen)));
  }
  scope.Singleton<RestHttpClient>();
  RegisterRestCore(scope);
  scope.Singleton<ApplicationMemoryWatcher>();
  scope.Singleton<FrameRate>();
  scope.Singleton<MainThreadDispatcher>().As<IMainThreadDispatcher>();
  RegisterStartupCore(scope);
  // These calls register only the views. Many of these features also have a function for their
  // services, which GameplayScope calls, so that the services end with gameplay while the views
  // stay registered.
  RegisterStartupViews(scope);
  RegisterBadgeViews(scope);
  RegisterCollectionsViews(scope);
  RegisterPhotosViews(scope);
  RegisterProfileViews(scope);
  RegisterEconomyViews(scope);
  RegisterSocialViews(scope);
  RegisterMailViews(scope);
  RegisterCompetitionViews(scope);
  RegisterOfferViews(scope);
  RegisterLobbyViews(scope);
  RegisterScreensViews(scope);
  RegisterDevelopersViews(scope);
  RegisterCoreServices(scope, folders, "assets", "made/sounds");
  // The address comes from the build profile, so each profile decides where its crash reports go.
  scope.Singleton<CrashReportsSender>(config.Profile().SDK.CrashReportUrl);
}

void RunApplication(Scope& scope) {
  scope.Get<SoundsAndVibrations>().Start();
  // Pushed before gameplay begins, so the preloader is already there when the gameplay services
  // are created.
  scope.Get<IUIController>().PushScreen<PreloaderScreen>();
  scope.Get<IGameplayScope>().Begin();
}

}  // namespace client
