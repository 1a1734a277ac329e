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

/// Reminds the player of the game while the player is away: of a match at once, else as the server says.
class LocalNotificationsService : public Service {
 public:
  void OnStart() override;

  /// Those with the same identifier take each other's place. Without one, it stands for itself. All are lost when
  /// the player leaves or comes back: what is to come while he is away is scheduled in OnApplicationFocusChanged.
  void ScheduleNotificationAfterDelay(const std::string& title, const std::string& body, double delaySeconds,
                                      std::string identifier = "");
  void CancelNotification(const std::string& identifier);
  void CancelAllNotifications();

  /// Counts whether the player allows notifications, if that has changed.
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
  InjectIfAny<IGameRoomActions> _gameRoomActions;
};

}  // namespace client
