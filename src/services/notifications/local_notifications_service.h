#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "util/refresher.h"

namespace device {
class Notifications;
class Preferences;
}  // namespace device

namespace client {

class AnalService;
class ComponentLifecycleService;
class ConfigsKeeper;
class GameplayEvents;
class IGameRoomActions;
class LocalizationService;

/// Schedules local notifications that remind players to return to the app. Players who leave during a match get one
/// after a few seconds. The server's configuration defines all others.
class LocalNotificationsService : public Service {
 public:
  LocalNotificationsService();

  void OnStart() override;

  /// Schedules a notification. Replaces an earlier one with the same identifier. All scheduled notifications are
  /// cancelled when the app loses or regains focus.
  void ScheduleNotificationAfterDelay(const std::string& title, const std::string& body, double delaySeconds,
                                      std::string identifier = "");
  void CancelNotification(const std::string& identifier);
  void CancelAllNotifications();

  /// Logs an analytics event if the player has granted or revoked the notification permission since the last event.
  Task<> SendUserPermissionEventIfNeeded(bool forceSend = false);

 private:
  void OnApplicationFocusChanged(bool hasFocus);
  void ScheduleConfiguredNotifications();
  void ScheduleActiveMatchNotification();

  Inject<GameplayEvents> _events;
  Inject<device::Notifications> _notifications;
  Inject<device::Preferences> _preferences;
  Inject<LocalizationService> _localization;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<AnalService> _analytics;
  Inject<ComponentLifecycleService> _lifecycle;
  InjectOptional<IGameRoomActions> _gameRoomActions;
  Refresher _configRefresher;
};

}  // namespace client
