#pragma once

#include "client.h"
#include "engine/core/scope.h"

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

/// Schedules reminders for players who leave the app: one after a few seconds if a match is running, and others as
/// configured on the server.
class LocalNotificationsService : public Service {
 public:
  void OnStart() override;

  /// Replaces the notification with the same identifier, if there is one. All notifications are cancelled when the app
  /// gains or loses focus, so schedule those for an absent player in OnApplicationFocusChanged.
  void ScheduleNotificationAfterDelay(const std::string& title, const std::string& body, double delaySeconds,
                                      std::string identifier = "");
  void CancelNotification(const std::string& identifier);
  void CancelAllNotifications();

  /// Logs an analytics event if the notification permission has changed.
  Task<> SendUserPermissionEventIfNeeded(bool forceSend = false);

 private:
  void OnApplicationFocusChanged(bool hasFocus);
  void ScheduleApplicationCloseNotifications();
  void ScheduleActiveMatchNotification();

  Inject<GameplayEvents> _events;
  Inject<device::Notifications> _notifications;
  Inject<device::Preferences> _preferences;
  Inject<LocalizationService> _localization;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<AnalService> _analytics;
  Inject<ComponentLifecycleService> _lifecycle;
  InjectOptional<IGameRoomActions> _gameRoomActions;
};

}  // namespace client
