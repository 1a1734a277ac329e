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

bool PushNotificationsUINavigator::LeadsSomewhere(const PushNotificationProcessResult& push) const {
  using enum PushNotificationTarget;
  return push.Target != None && push.Target != GameTable && !_roomActions->GameScreen();
}

Task<> PushNotificationsUINavigator::FollowStartupNotification() {
  return TryNavigateByPushNotification(_pushNotifications->ProcessStartupNotification());
}

Task<> PushNotificationsUINavigator::TryNavigateByPushNotification(PushNotificationProcessResult push) {
  try {
    co_await Navigate(push);
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
  }
}

Task<> PushNotificationsUINavigator::Navigate(PushNotificationProcessResult push) {
  using enum PushNotificationTarget;
  if (!LeadsSomewhere(push)) {
    co_return;
  }
  std::int64_t player = push.FromPlayerId.value_or(0);
  if (push.Target == GameTableByInvite) {
    OperationResult entered = co_await _tableInvites->OpenRoomByInvite(push.RoomId, player);
    if (SocialTab* tab = entered.Success ? nullptr : OpenSocialTab()) {
      tab->OpenTableInvitesTab();
    }
  } else if (push.Target == Chats) {
    if (SocialTab* tab = OpenSocialTab()) {
      tab->OpenChatsTab();
      tab->HandleBackButton();  // from a chat that is open to the list
    }
  } else {
    _uiController->PushScreen<LobbyScreen>();
    auto profile = co_await _server->GetProfile(player);
    if (!profile) {
      LogError("The player {0} of a push is unknown", player);
    } else if (SocialTab* tab = OpenSocialTab()) {
      tab->OpenChatWithPlayer(profile->GetPlayerPublic(player));
    }
  }
}

/// None if the player has gone to a table meanwhile.
SocialTab* PushNotificationsUINavigator::OpenSocialTab() {
  if (_roomActions->GameScreen()) {
    return nullptr;
  }
  _uiController->PushScreen<LobbyScreen>();
  return _lobby->Open<SocialTab>();
}

}  // namespace client
