/*
 * Defines the fixed table of tools that the debug console lists, with a caption, an icon and a
 * function for each. A function receives a Scope and looks up the services it needs when it runs,
 * so the table holds no state of its own. Some tools hide the console window before they queue a
 * popup, so that the window doesn't cover it. Others write their result to the log, which the
 * console shows. Tasks launched with Start() continue after the tool's function has returned.
 */
#include "debug_panel_methods.h"

#include "competitions/grand_tournament/grand_tournament_end_popup.h"
#include "competitions/tournaments/tournament_reward_wheel_popup.h"
#include "debug_console_service.h"
#include "debug_edit_tokens_popup.h"
#include "debug_open_game_replay_popup.h"
#include "debug_proxy_setup_popup.h"
#include "economy/ads/advertising_service.h"
#include "economy/wallet/currency_particles_popup.h"
#include "engine/core/log_switch.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/device/preferences.h"
#include "engine/device/store_services.h"
#include "engine/device/system.h"
#include "engine/json/enumerator.h"
#include "net/hubs/social_socket_service.h"
#include "net/rest/authorized_rest_service.h"
#include "room/base_game_screen.h"
#include "room/delayable_action_queue.h"
#include "runtime/crash_reports.h"
#include "runtime/fingerprint.h"
#include "runtime/frame_rate.h"
#include "runtime/iapplication_services.h"
#include "services/configs/configs_keeper.h"
#include "services/configs/remote_config.h"
#include "services/notifications/local_notifications_service.h"
#include "services/pictures/avatars_loader_with_cache.h"
#include "services/pictures/collections_loader_with_cache.h"
#include "services/saves/device_storage_service.h"
#include "services/sign_in/iplatform.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "services/texts/localization_service.h"
#include "services/texts/localization_updater.h"
#include "startup/client_outdated_dialog.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

const char* IconOf(DebugIcon icon) {
  // Indexed by the value of DebugIcon, so the order must match that enum. A new icon needs an
  // entry at its own position, because the index isn't checked against the 13 entries.
  constexpr const char* Icons[] = {"•", "📜", "🌐", "🔑", "💾", "🖼", "⚙️", "⏱", "⚠️", "📱", "📺", "🌍", "🐞"};
  return Icons[static_cast<std::size_t>(icon)];
}

namespace {

/// Copies the log to the clipboard, because there is no way to share it on a desktop.
void ShareLogs(Scope& scope) {
  // DebugLog drops its oldest lines, so the copied text holds at most the newest 500.
  device::SetClipboard(scope.Get<DebugConsoleService>().Log().ToText());
  scope.Get<IUIController>().EnqueueResultPopup({.Success = true, .Key = ResultKeys::LogsSharedSuccess});
}

// Queues the particles for a sample amount of 10000. They use the CurrencyParticles queue, not the
// Debug queue of the tool popups.
void ShowParticles(Scope& scope, data::Currency currency) {
  scope.Get<IUIController>().EnqueuePopup<CurrencyParticlesPopup>(data::ResourceData{currency, 10000},
                                                                  {.queue = PopupsQueueType::CurrencyParticles});
}

void ShowWheel(Scope& scope) {
  scope.Get<DebugConsoleService>().HideWindow();
  // The winning value must be among the slot values. Here 100 occurs once, so it identifies a
  // single slot out of nine.
  scope.Get<IUIController>().EnqueuePopup<TournamentRewardWheelPopup>(
      TournamentRewardWheelArgs{.Values = {1, 2, 3, 4, 5, 6, 7, 8, 100}, .WinnerSlotValue = 100});
}

// Shows the end popup with a random place and group. The popup takes its data from a mail, so the
// sample reward is converted to JSON and placed in the payload of a mail of the matching type.
void ShowGrandTournamentReward(Scope& scope) {
  constexpr const char* Groups[] = {"silver", "vip", "bronze", "gold", "default"};
  Random random;
  std::string group = Groups[random.Integer(0, std::size(Groups))];
  // The profile status reuses the name of the group, so "gold" gives the status "gold". The group
  // "default" gives an empty status instead.
  data::GrandTournamentReward reward{
      .Place = random.Integer(1, 999),
      .GroupId = group,
      .Rewards = {{data::Currency::Chips, 10000}, {data::Currency::Tickets, 10000}},
      .ProfileStatusIdReward = group == "default" ? "" : group,
  };
  scope.Get<DebugConsoleService>().HideWindow();
  scope.Get<IUIController>().EnqueuePopup<GrandTournamentEndPopup>(
      data::Mail{.Type = data::MailType::GrandTournamentReward, .Payload = json::ToText(reward, json::Plain)});
}

// Each popup type yields a separate function that takes just a Scope, as the table requires. It
// suits popups that need no arguments of their own.
template <class Popup>
void Open(Scope& scope) {
  scope.Get<DebugConsoleService>().HideWindow();
  scope.Get<IUIController>().EnqueuePopup<Popup>({.queue = PopupsQueueType::Debug});
}

// The choice is a template parameter because the table's functions have no argument for it. The
// value is passed on to the popup as `usesLegacySave`, so EditTokens<true> opens it without the
// refresh token field.
template <bool IsLegacy>
void EditTokens(Scope& scope) {
  scope.Get<DebugConsoleService>().HideWindow();
  scope.Get<IUIController>().EnqueuePopup<DebugEditTokensPopup>(IsLegacy, {.queue = PopupsQueueType::Debug});
}

void ClearDeviceSave(Scope& scope) {
  scope.Get<DeviceStorageService>().Clear();
  scope.Get<IApplicationServices>().Reset();
  // This also removes the flag that the hidden gesture stores, so on a device that relied on it
  // the gesture is needed again to bring the console back.
  scope.Get<device::Preferences>().DeleteAll();
}

/// Masks an id for the log, because guests sign in with it.
std::string MaskId(const std::string& id) {
  constexpr std::size_t VisibleLength = 4;
  constexpr std::size_t MinLength = 2 * VisibleLength;  // shorter ids are hidden completely
  // At least five characters stay hidden: an id of nine characters shows its first four, while one
  // of exactly eight shows just the ellipsis.
  return id.size() > MinLength ? id.substr(0, VisibleLength) + "…" : "…";
}

using Style = device::VibrationStyle;

// Offers one button for each style, in the given order, so that the styles can be compared on a
// device.
void ShowVibrationTest(Scope& scope, std::initializer_list<Style> styles) {
  constexpr int DurationMilliseconds = 100;
  ConfigurableDialogSettings settings{.HeaderText = "Vibration"};
  for (Style style : styles) {
    // The action runs on a later click, after this function has returned. It therefore copies the
    // style and keeps a pointer to the service, not references to local variables.
    auto vibrate = [style, sounds = &scope.Get<SoundsAndVibrations>()] {
      sounds->Vibrate(DurationMilliseconds, style);
    };
    // The name of the enum value serves as the caption. The dialog stays open after a click, so a
    // style can be repeated or compared with the next one.
    settings.Buttons.push_back(
        {.FallbackText = std::string(json::NameOf(style)), .OnClickAction = vibrate, .CloseDialogOnClick = false});
  }
  ConfigurableDialog::Show(scope.Get<IUIController>(), settings);
}

/// Makes the table show all pending actions immediately.
void FastForward(Scope& scope) {
  // The result is null if no game screen is found, and then the tool does nothing.
  if (auto* screen = scope.Get<IUIController>().GetScreen<BaseGameScreen>()) {
    // The queue is looked up in the scope of the screen, not in the one passed to the tool.
    screen->GetScope()->Get<ProcessingGameActionsQueue>().CancelDelays();
  }
}

void RefreshLocalization(Scope& scope) {
  const data::AppConfig* config = scope.Get<ConfigsKeeper>().AppConfig();
  // The configuration, its localization section and the content in it can each be absent. They are
  // checked from the outside in, because each check dereferences the one before.
  if (config && config->Localization && config->Localization->Content) {
    Start(scope.Get<LocalizationUpdater>().TryUpdateLocalization(*config->Localization->Content));
  }
}

void CheckGameAnalytics(Scope& scope) {
  auto* analytics = scope.Find<device::GameAnalytics>();
  // Find() gives a pointer, so a missing analytics service is logged as false, the same as one
  // that isn't initialized yet.
  LogInfo("Game analytics initialized: {0}", analytics && analytics->IsInitialized());
}

using enum DebugIcon;

// The console lists the tools in this order. A final `true` marks a restricted tool, which is left
// out unless DebugConsoleService::HasAllTools() returns true, so set it for tools that change an
// account or a server.
const DebugTool Tools[] = {
    {"Share logs", Logs, ShareLogs},
    {"Local Push", Device,
     [](Scope& scope) {
       // The delay leaves time to put the client in the background before the notification is due.
       constexpr double Seconds = 15;
       scope.Get<LocalNotificationsService>().ScheduleNotificationAfterDelay(
           "Test Push", "This is a test push notification", Seconds);
     }},
    {"Force Social Reconnect", Network,
     [](Scope& scope) { Start(scope.Get<SocialSocketService>().ForceConnectUntilSuccess()); }},
    {"Logout", Auth, [](Scope& scope) { scope.Get<IApplicationServices>().Logout(); }, true},
    {"Double Reset (Broke)", Warning,
     [](Scope& scope) {
       scope.Get<IApplicationServices>().Reset();
       scope.Get<IApplicationServices>().Reset();
     }},
    {"Check Game Analytics", Debug, CheckGameAnalytics},
    {"RefreshToken", Auth,
     [](Scope& scope) { Start(scope.Get<AuthorizedRestService>().TryRefreshTokenIfNeeded(true)); }},
    {"Particles Chips", UI, [](Scope& scope) { ShowParticles(scope, data::Currency::Chips); }},
    {"Particles Tickets", UI, [](Scope& scope) { ShowParticles(scope, data::Currency::Tickets); }},
    {"Print Auth Tokens", Auth, [](Scope& scope) { scope.Get<AuthorizedRestService>().PrintTokensToConsole(); }},
    {"RateUs Dialog", UI, [](Scope& scope) { Start(scope.Get<IPlatform>().ShowRateUsDialog()); }},
    {"Reset Application", Warning, [](Scope& scope) { scope.Get<IApplicationServices>().Reset(); }},
    {"Clear Device Save", Storage, ClearDeviceSave, true},
    {"Show Wheel", UI, ShowWheel},
    {"Show Grand Tournament Reward", UI, ShowGrandTournamentReward},
    {"Proxy Server", Network, Open<DebugProxySetupPopup>, true},
    {"Edit tokens", Auth, EditTokens<false>, true},
    {"Edit Legacy token", Auth, EditTokens<true>, true},
    {"Open game replay", Debug, Open<DebugOpenGameReplayPopup>},
    {"Show Banner", Ads, [](Scope& scope) { Start(scope.Get<AdvertisingService>().ShowBannerAd()); }},
    {"Hide Banner", Ads, [](Scope& scope) { scope.Get<AdvertisingService>().HideBannerAd(); }},
    {"Break Banner", Ads, [](Scope& scope) { scope.Get<AdvertisingService>().BreakBannerAd(); }},
    {"Show RC Values", Settings, [](Scope& scope) { scope.Get<RemoteConfig>().PrintValues(); }},
    {"Clear avatars cache", Storage, [](Scope& scope) { scope.Get<AvatarsLoaderWithCache>().ClearCache(); }},
    {"Clear collections memcache", Storage, [](Scope& scope) { scope.Get<CollectionsLoaderWithCache>().ClearCache(); }},
    {"Clear collections stable cache", Storage,
     [](Scope& scope) { scope.Get<CollectionsLoaderWithCache>().ClearPersistentCache(); }},
    {"Show Hard Update", UI, [](Scope& scope) { ClientOutdatedDialog::Show(scope.Get<IUIController>(), {}); }},
    {"Log Sentry Config", Debug, [](Scope& scope) { LogInfo(scope.Get<CrashReports>().RuntimeConfigSummary()); }},
    {"Log DeviceId", Device,
     [](Scope& scope) { LogInfo("DeviceId: {0}", MaskId(scope.Get<Fingerprint>().GetDeviceId())); }},
    {"Log Fingerprint", Device,
     [](Scope& scope) { LogInfo("Fingerprint: {0}", MaskId(scope.Get<Fingerprint>().GetFingerprint())); }},
    {"Half Time Speed", Performance, [](Scope&) { Loop::Current().TimeScale /= 2; }},
    {"Reset Time Speed", Performance, [](Scope&) { Loop::Current().TimeScale = 1; }},
    {"Set Framerate to 120 FPS", Performance, [](Scope& scope) { scope.Get<FrameRate>().maxPerSecond = 120; }},
    {"Refresh Localization", Settings, RefreshLocalization},
    {"Clear Localization Data", Settings, [](Scope& scope) { scope.Get<LocalizationService>().ClearStorage(); }},
    {"Print Test Localization", Settings,
     [](Scope& scope) {
       // The key is fixed, so running this before and after a localization tool shows whether the
       // text has changed.
       LogInfo("Test localization: {0}", scope.Get<LocalizationService>().GetTranslation("ui.common.text.test"));
     }},
    {"Test Vibration 1", Debug,
     [](Scope& scope) { ShowVibrationTest(scope, {Style::Heavy, Style::Medium, Style::Light}); }},
    {"Test Vibration 2", Debug, [](Scope& scope) { ShowVibrationTest(scope, {Style::Rigid, Style::Soft}); }},
    {"Test Vibration 3", Debug,
     [](Scope& scope) { ShowVibrationTest(scope, {Style::Error, Style::Success, Style::Warning}); }},
    {"FastForward", Performance, FastForward},
    {"Toggle Debug Logs", Logs, [](Scope&) { SetLogging(!IsLogging()); }},
    {"Ad Debug", Ads, [](Scope& scope) { scope.Get<AdvertisingService>().ShowDebugger(); }},
};

}  // namespace

// The span refers to a static array, so the pointers to its entries that the console's list keeps
// remain valid after this call.
std::span<const DebugTool> DebugPanelMethods() { return Tools; }

}  // namespace client
