#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "services/notifications/push_notifications_service.h"

namespace client {

class IGameRoomActions;
class ILobbyTabs;
class IUIController;
class SocialServerMethods;
class SocialTab;
class TableInvitesService;

/// Takes the player where an opened push leads, but never away from a table.
class PushNotificationsUINavigator : public Service {
 public:
  void OnStart() override;

  /// Goes where a push leads by which the game was started.
  Task<> FollowStartupNotification();

  /// Ends when the player is there. What goes wrong is only in the log.
  Task<> TryNavigateByPushNotification(PushNotificationProcessResult push);

 private:
  bool LeadsSomewhere(const PushNotificationProcessResult& push) const;
  Task<> Navigate(PushNotificationProcessResult push);
  SocialTab* OpenSocialTab();

  Inject<IUIController> _uiController;
  Inject<ILobbyTabs> _lobby;
  Inject<IGameRoomActions> _roomActions;
  Inject<PushNotificationsService> _pushNotifications;
  Inject<SocialServerMethods> _server;
  Inject<TableInvitesService> _tableInvites;
};

}  // namespace client
