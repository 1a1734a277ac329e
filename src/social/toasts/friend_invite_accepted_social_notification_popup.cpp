/*
 * Shows the new friend, and copies the player into the tap handler, which runs after Initialize()
 * has returned.
 */
#include "friend_invite_accepted_social_notification_popup.h"

namespace client {

void FriendInviteAcceptedSocialNotificationPopup::Initialize(const data::FriendshipData& friendship) {
  const data::PlayerPublic& player = *friendship.FriendPublicData;
  _playerInfoComponent->SetPlayer(player);
  Clicked.Add(this, [this, player] {
    Close();
    _chats->OpenChatWithPlayer(player);
  });
}

}  // namespace client
