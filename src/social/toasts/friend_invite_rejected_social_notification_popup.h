#pragma once

#include "players/badge/player_info_component_with_profile_button.h"
#include "social/friends/isocial_actions_handler.h"
#include "social_notification_popup.h"

namespace client {

/// A toast that appears when another player has rejected a friend request.
class FriendInviteRejectedSocialNotificationPopup : public SocialNotificationPopup {
 public:
  void Initialize(const data::FriendshipData& friendship);

 private:
  Child<PlayerInfoComponent> _playerInfoComponent{"player"};
};

}  // namespace client
