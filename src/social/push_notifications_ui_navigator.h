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

/// Opens the screen that a push notification refers to, unless the player is at a table.
class PushNotificationsUINavigator : public Service {
 public:
  void OnStart() override;

  /// Handles the push notification that launched the app, if there is one.
  Task<> FollowStartupNotification();

  /// Completes when the screen is open. Errors are logged, but not shown to the player.
  Task<> TryNavigateByPushNotification(PushNotificationProcessResult push);

 private:
  bool CanNavigate(const PushNotificationProcessResult& push) const;
  Task<> Navigate(PushNotificationProcessResult push);
  Task<> EnterTable(std::string roomId, std::int64_t inviterId);
  void OpenChatList();
  Task<> OpenChat(std::int64_t playerId);
  SocialTab* OpenSocialTab();

  Inject<IUIController> _uiController;
  Inject<ILobbyTabs> _lobby;
  Inject<IGameRoomActions> _roomActions;
  Inject<PushNotificationsService> _pushNotifications;
  Inject<SocialServerMethods> _server;
  Inject<TableInvitesService> _tableInvites;
};

}  // namespace client
