#include "friend_invite_proposed_social_notification_popup.h"

#include "social/friends/social_service.h"

namespace client {

void FriendInviteProposedSocialNotificationPopup::Initialize(const data::FriendshipData& friendship) {
  _player = *friendship.FriendPublicData;
  _playerInfoComponent->SetPlayer(_player);
  _socialService->SocialActionsHandlers.Add(this);  // now, because the request may change while the toast is queued
  // Does not reject the request, so that the player can still answer it in the chat list.
  _rejectButton->Clicked.Add(this, &FriendInviteProposedSocialNotificationPopup::DisableAndClose);
  _acceptButton->Clicked.Add(this, [this] {
    DisableAndClose();
    Start(_socialService->AcceptFriendship(_player));
  });
  Clicked.Add(this, [this] {
    Close();
    _chats->OpenChatWithPlayer(_player);
  });
}

void FriendInviteProposedSocialNotificationPopup::OnFriendshipAccepted(const data::FriendshipData& data) {
  SkipIfSentBy(FriendIdOf(data));
}

void FriendInviteProposedSocialNotificationPopup::CloseIfSentBy(std::int64_t playerId) {
  if (playerId == _player.Id) {
    DisableAndClose();
  }
}

void FriendInviteProposedSocialNotificationPopup::SkipIfSentBy(std::int64_t playerId) {
  if (playerId == _player.Id && !IsActive()) {
    CloseSilent();
  }
}

void FriendInviteProposedSocialNotificationPopup::DisableAndClose() {
  _rejectButton->SetInteractable(false);
  _acceptButton->SetInteractable(false);
  Close();
}

}  // namespace client
