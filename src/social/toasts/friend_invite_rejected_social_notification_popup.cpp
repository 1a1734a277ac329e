/*
 * Shows who rejected the request. A tap just closes the toast and opens no chat.
 */
#include "friend_invite_rejected_social_notification_popup.h"

namespace client {

void FriendInviteRejectedSocialNotificationPopup::Initialize(const data::FriendshipData& friendship) {
  _playerInfoComponent->SetPlayer(*friendship.FriendPublicData);
  Clicked.Add(this, [this] { Close(); });
}

}  // namespace client
