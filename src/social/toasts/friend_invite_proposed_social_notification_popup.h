#pragma once

#include "players/badge/player_info_component_with_profile_button.h"
#include "social/friends/isocial_actions_handler.h"
#include "social_notification_popup.h"

namespace client {

class SocialService;

/// A toast that announces a friend request, with buttons to answer it. If the player ignores it, they can answer later.
class FriendInviteProposedSocialNotificationPopup : public SocialNotificationPopup, public ISocialActionsHandler {
 public:
  void Initialize(const data::FriendshipData& friendship);

  // These close the toast, because the friend request no longer exists. If it did, sending one back would accept it.
  void OnFriendshipRequestSent(const data::PlayerPublic& player) override { CloseIfSentBy(player.Id); }
  void OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data) override {
    CloseIfSentBy(data.PlayerId);
  }

  // These remove the toast if it is still queued, because the player has already answered elsewhere.
  void OnFriendshipAccepted(const data::FriendshipData& data) override;
  void OnFriendshipAborted(const data::FriendshipAbortedData& data) override { SkipIfSentBy(data.PlayerId); }

 private:
  void CloseIfSentBy(std::int64_t playerId);

  /// Removes the toast if it is still queued. A visible toast stays until it expires.
  void SkipIfSentBy(std::int64_t playerId);
  void DisableAndClose();

  Inject<SocialService> _socialService;
  Inject<IPlayerChats> _chats;
  Child<PlayerInfoComponent> _playerInfoComponent{"player"};
  Child<Button> _rejectButton{"reject"};
  Child<Button> _acceptButton{"accept"};
  data::PlayerPublic _player;
};

}  // namespace client
