#pragma once

#include "players/badge/player_info_component_with_profile_button.h"
#include "social/friends/isocial_actions_handler.h"
#include "social_notification_popup.h"

namespace client {

class SocialService;

/// Somebody wants to be friends. Who puts it off can still answer later.
class FriendInviteProposedSocialNotificationPopup : public SocialNotificationPopup, public ISocialActionsHandler {
 public:
  void Initialize(const data::FriendshipData& friendship);

  // There is nothing to answer any more.
  void OnFriendshipRequestSent(const data::PlayerPublic& player) override { CloseIfFrom(player.Id); }
  void OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data) override {
    CloseIfFrom(data.PlayerId);
  }

  // Who has answered elsewhere is not asked again.
  void OnFriendshipAccepted(const data::FriendshipData& data) override;
  void OnFriendshipAborted(const data::FriendshipAbortedData& data) override { DropIfFrom(data.PlayerId); }

 private:
  void CloseIfFrom(std::int64_t playerId);

  /// One that is shown already stays as long as it does.
  void DropIfFrom(std::int64_t playerId);
  void CloseForGood();

  Inject<SocialService> _socialService;
  InjectIfAny<IPlayerChats> _chats;
  Child<PlayerInfoComponent> _playerInfoComponent{"player"};
  Child<Button> _rejectButton{"reject"};
  Child<Button> _acceptButton{"accept"};
  data::PlayerPublic _player;
};

}  // namespace client
