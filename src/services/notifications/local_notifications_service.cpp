/*
 * Schedules reminders on the device when the app loses focus or quits, and cancels them when the
 * player comes back. The reminders come from the server's configuration, loaded after sign-in,
 * plus one for a match that is still running. Their texts are translated at the moment of
 * scheduling. After sign-in, the service also reports to analytics whether notifications are
 * allowed, if that has changed since the last report.
 */
#include "local_notifications_service.h"

#include "engine/device/deep_links.h"
#include "engine/device/notifications.h"
#include "engine/device/preferences.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/gameplay_events.h"
#include "runtime/igame_room_actions.h"
#include "runtime/igame_screen.h"
#include "services/analytics/anal_service.h"
#include "services/configs/configs_keeper.h"
#include "services/texts/localization_service.h"
#include "util/collections.h"

namespace client {

namespace {

constexpr const char* PermissionKey = "LocalNotifications_UserPermission";
constexpr const char* ActiveMatchId = "leave_game_punishment";
constexpr const char* ActiveMatchTitle = "localnotifications.title.active_match";
constexpr const char* ActiveMatchText = "localnotifications.text.active_match";
constexpr double ActiveMatchDelaySeconds = 5;

bool AreOtherClientsRunning() {
  int runningClients = device::DeepLinks::Send("");  // an empty link has no effect, but Send returns the client count
  // The count includes this client, so 1 means that it is alone and 2 that there is another.
  return runningClients > 1;
}

}  // namespace

LocalNotificationsService::LocalNotificationsService()
    : _configRefresher([this] { return _configsKeeper->LoadLocalNotificationsConfig(); }) {}

void LocalNotificationsService::OnStart() {
  _notifications->CancelAll();  // the player has returned, so reminders from the last run are no longer needed
  _configRefresher.RefreshOn(_events->SignedIn);
  _events->SignedIn.Add(this, [this] { return SendUserPermissionEventIfNeeded(); });
  _lifecycle->AppFocus.Add(this, &LocalNotificationsService::OnApplicationFocusChanged);
  _lifecycle->AppQuit.Add(this, [this] {
    if (_lifecycle->IsApplicationFocused()) {  // otherwise, the notifications were scheduled when the app lost focus
      OnApplicationFocusChanged(false);
    }
  });
  LogInfo("LocalNotificationsService initialized");
}

void LocalNotificationsService::ScheduleNotificationAfterDelay(const std::string& title, const std::string& body,
                                                               double delaySeconds, std::string identifier) {
  // The identifier isn't returned, so a notification scheduled without one can't be cancelled
  // singly, only by CancelAllNotifications.
  if (identifier.empty()) {
    identifier = NewId();
  }
  // The device knows a notification by the hash of its identifier. CancelNotification computes the
  // same hash, so it needs exactly the same text.
  _notifications->Schedule(HashOf(identifier), title, body, delaySeconds);
  LogInfo("Notification scheduled: {0} - {1} in {2} seconds", title, body, delaySeconds);
}

void LocalNotificationsService::CancelNotification(const std::string& identifier) {
  _notifications->Cancel(HashOf(identifier));
  LogInfo("Notification cancelled: {0}", identifier);
}

void LocalNotificationsService::CancelAllNotifications() {
  _notifications->CancelAll();
  LogInfo("All notifications cancelled");
}

void LocalNotificationsService::OnApplicationFocusChanged(bool hasFocus) {
  // Cancels on both changes. On return, the reminders are out of date; on leaving, this clears the
  // old set before a new one is scheduled, so that reminders don't pile up.
  CancelAllNotifications();
  if (!hasFocus) {
    ScheduleConfiguredNotifications();
    ScheduleActiveMatchNotification();
  }
}

void LocalNotificationsService::ScheduleConfiguredNotifications() {
  const data::LocalNotificationsConfig* config = _configsKeeper->LocalNotificationsConfig();
  // Before the config has loaded, the configured reminders are left out, but the caller still goes
  // on to the active match reminder.
  if (!config) {
    LogWarning("LocalNotificationsConfig is null");
    return;
  }
  for (const data::NotificationScheduleItem& item : config->Schedule) {
    // One of the item's texts is picked at random each time the app loses focus, so the wording
    // can vary. An item that yields no text is skipped.
    const data::NotificationContent* content = GetRandomItem(item.Notifications);
    if (!content) {
      continue;
    }
    const std::string* title = _localization->Find(content->TitleKey);
    const std::string* body = _localization->Find(content->BodyKey);
    if (title && body) {
      // The title key serves as the identifier, so CancelNotification can be called with it. Items
      // that pick the same title key share one identifier.
      ScheduleNotificationAfterDelay(*title, *body, item.DelayInSeconds, content->TitleKey);
      LogInfo("App close notification sceduled: {0} - {1} after {2} seconds", *title, *body, item.DelayInSeconds);
    } else {
      LogWarning("Failed to get translation for notification: {0}, {1}", content->TitleKey, content->BodyKey);
    }
  }
}

/// Reminds the player that a match is still running. Does nothing if the player has already finished playing, or has
/// only switched to another running client on this device.
void LocalNotificationsService::ScheduleActiveMatchNotification() {
  // The room actions are optional, and without them there is no match to remind of.
  if (!_gameRoomActions || !_gameRoomActions->IsInActiveGameplayOrChecking()) {
    return;
  }
  bool hasFinishedPlaying = _gameRoomActions->GameScreen()->CanAcceptTableInvite();
  if (hasFinishedPlaying) {
    return;
  }
  bool hasLostFocus = !_lifecycle->IsApplicationFocused();  // otherwise, the client is quitting
  // Other clients are counted only after a loss of focus. When the app quits while focused, the
  // first operand is false, so nothing is sent and the reminder is scheduled even if another
  // client is running.
  bool hasSwitchedToOtherClient = hasLostFocus && AreOtherClientsRunning();
  if (hasSwitchedToOtherClient) {
    return;
  }
  const std::string* title = _localization->Find(ActiveMatchTitle);
  const std::string* body = _localization->Find(ActiveMatchText);
  if (title && body) {
    ScheduleNotificationAfterDelay(*title, *body, ActiveMatchDelaySeconds, ActiveMatchId);
  } else {
    LogWarning("Failed to get translation for punishment notification: {0}, {1}", ActiveMatchTitle, ActiveMatchText);
  }
}

Task<> LocalNotificationsService::SendUserPermissionEventIfNeeded(bool forceSend) {
  // Differs from both 0 and 1, so the first check always reports. For example, a refusal gives 0,
  // which differs from -1 and is sent; at the next sign-in 0 equals the stored 0 and nothing is
  // sent.
  constexpr int NeverSent = -1;
  bool hasPermission = co_await _notifications->AreAllowed();
  LogInfo("LocalNotificationsService: User has permission: {0}", hasPermission);
  int permission = hasPermission ? 1 : 0;
  int previousPermission = _preferences->GetInt(PermissionKey, NeverSent);
  LogInfo("LocalNotificationsService: Previous sent permission: {0}", previousPermission);
  // `forceSend` reports the permission even if it is unchanged. The stored value is updated either
  // way, so the next comparison is with what was reported last.
  if (forceSend || permission != previousPermission) {
    _preferences->Set(PermissionKey, permission);
    LogInfo("LocalNotificationsService: User permission changed: {0}", hasPermission);
    _analytics->LogUserPermissionForNotifications(hasPermission);
  }
}

}  // namespace client
