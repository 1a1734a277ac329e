#pragma once

#include "players/badge/player_info_component_with_profile_button.h"
#include "social/friends/isocial_actions_handler.h"
#include "social_notification_popup.h"

namespace client {

/// A toast that appears when another player has accepted a friend request. Tapping it opens the chat.
class FriendInviteAcceptedSocialNotificationPopup : public SocialNotificationPopup {
 public:
  void Initialize(const data::FriendshipData& friendship);

 private:
  Inject<IPlayerChats> _chats;
  Child<PlayerInfoComponent> _playerInfoComponent{"player"};
};

}  // namespace client
