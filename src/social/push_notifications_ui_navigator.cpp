#include "push_notifications_ui_navigator.h"

#include "data/player_profile.h"
#include "net/rest/methods/social_server_methods.h"
#include "runtime/igame_room_actions.h"
#include "runtime/iui_controller.h"
#include "social_tab.h"

namespace client {

void PushNotificationsUINavigator::OnStart() {
  _pushNotifications->PushNotificationReceived.Add(
      this, [this](const PushNotificationProcessResult& push) { Start(TryNavigateByPushNotification(push)); });
}

bool PushNotificationsUINavigator::CanNavigate(const PushNotificationProcessResult& push) const {
  bool isAtTable = _roomActions->GameScreen();
  bool leadsToOwnTable = push.Target == PushNotificationTarget::GameTable;  // the client returns there by itself
  return !isAtTable && !leadsToOwnTable && push.Target != PushNotificationTarget::None;
}

Task<> PushNotificationsUINavigator::FollowStartupNotification() {
  return TryNavigateByPushNotification(_pushNotifications->ProcessStartupNotification());
}

Task<> PushNotificationsUINavigator::TryNavigateByPushNotification(PushNotificationProcessResult push) {
  try {
    co_await Navigate(push);
  } catch (const std::exception&) {
    LogException(std::current_exception());
  }
}

Task<> PushNotificationsUINavigator::Navigate(PushNotificationProcessResult push) {
  if (!CanNavigate(push)) {
    co_return;
  }
  std::int64_t senderId = push.FromPlayerId.value_or(0);
  if (push.Target == PushNotificationTarget::GameTableByInvite) {
    co_await EnterTable(push.RoomId, senderId);
  } else if (push.Target == PushNotificationTarget::Chats) {
    OpenChatList();
  } else {
    co_await OpenChat(senderId);
  }
}

/// Enters the table that the player was invited to. If that fails, shows the list of invitations.
Task<> PushNotificationsUINavigator::EnterTable(std::string roomId, std::int64_t inviterId) {
  OperationResult result = co_await _tableInvites->OpenRoomByInvite(roomId, inviterId);
  if (result.Success) {
    co_return;
  }
  if (SocialTab* tab = OpenSocialTab()) {
    tab->OpenTableInvitesTab();
  }
}

void PushNotificationsUINavigator::OpenChatList() {
  if (SocialTab* tab = OpenSocialTab()) {
    tab->OpenChatsTab();
    tab->HandleBackButton();  // closes the open chat, if any, to show the list
  }
}

Task<> PushNotificationsUINavigator::OpenChat(std::int64_t playerId) {
  _uiController->PushScreen<LobbyScreen>();  // first, so that the startup screen closes without waiting for the request
  auto profile = co_await _server->GetProfile(playerId);
  if (!profile) {
    LogError("Can't open the chat from a push notification, because player {0} was not found", playerId);
    co_return;
  }
  if (SocialTab* tab = OpenSocialTab()) {
    tab->OpenChatWithPlayer(profile->GetPlayerPublic(playerId));
  }
}

/// Returns null if the player has joined a table while a request was running.
SocialTab* PushNotificationsUINavigator::OpenSocialTab() {
  if (_roomActions->GameScreen()) {
    return nullptr;
  }
  _uiController->PushScreen<LobbyScreen>();
  return _lobby->Open<SocialTab>();
}

}  // namespace client
