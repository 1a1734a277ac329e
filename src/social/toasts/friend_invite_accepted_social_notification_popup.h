#pragma once

#include "players/badge/player_info_component_with_profile_button.h"
#include "social/friends/isocial_actions_handler.h"
#include "social_notification_popup.h"

namespace client {

/// Says that somebody has agreed to be friends. A tap begins to talk.
class FriendInviteAcceptedSocialNotificationPopup : public SocialNotificationPopup {
 public:
  void Initialize(const data::FriendshipData& friendship);

 private:
  InjectIfAny<IPlayerChats> _chats;
  Child<PlayerInfoComponent> _playerInfoComponent{"player"};
};

}  // namespace client
