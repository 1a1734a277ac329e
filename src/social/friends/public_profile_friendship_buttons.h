#pragma once

#include "engine/ui/controls.h"
#include "isocial_actions_handler.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/floating_hint.h"
#include "util/shown_item.h"

namespace client {

class IPlayerChats;
class IUIController;
class LocalizationService;
class SocialService;
class SocialSocketActions;

/// What a player can do about the friendship with somebody else: ask, answer, wait, talk or part. It follows what
/// happens meanwhile.
class PublicProfileFriendshipButtons : public Component, public ISocialActionsHandler {
 public:
  PublicProfileFriendshipButtons();

  /// The cooldown is in seconds.
  void SetValue(const data::PlayerPublic& player, data::FriendStatus status, std::optional<double> cooldown);
  bool IsFriend() const { return _friendStatus == data::FriendStatus::Friend; }

  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

  void OnFriendshipProposed(const data::FriendshipData& data) override;
  void OnFriendshipAccepted(const data::FriendshipData& data) override;
  void OnFriendshipAborted(const data::FriendshipAbortedData& data) override;
  void OnFriendshipRejected(const data::FriendshipData& data) override;
  void OnFriendshipRequestSent(const data::PlayerPublic& player) override;
  void OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data) override;

 private:
  /// Does nothing for other players than the one who is shown.
  void SetState(data::FriendStatus status, std::int64_t playerId, std::optional<double> cooldown);
  Task<> LoadAnew();
  void ShowCooldown();
  void ShowHint(const FloatingHint& hint);

  /// All are off until the server has answered.
  Busy KeepBusy();

  Task<> RequestFriendship();
  Task<> AcceptFriendship();
  void AskToUnfriend();
  Task<> AbortFriendship();
  void AskToCancelRequest();
  Task<> CancelFriendshipRequest();
  void OpenChat();

  Inject<SocialService> _socialService;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<IUIController> _uiController;
  Inject<LocalizationService> _localizationService;
  InjectIfAny<IPlayerChats> _chats;
  Child<Button> _unfriendButton{"unfriend"};
  Child<Button> _waitingButton{"waiting"};
  Child<Button> _addFriendButton{"addFriend"};
  Child<Button> _acceptFriendButton{"acceptFriend"};
  Child<Button> _addFriendCooldownButton{"addFriendCooldown"};
  Child<Button> _cancelRequestButton{"cancelRequest"};
  Child<Button> _messageButton{"message"};
  Child<FloatingHint> _addFriendCooldownHint{"addFriendCooldownHint"};
  Child<FloatingHint> _waitingHint{"waitingHint"};
  Child<FloatingHint> _cantMessageHint{"cantMessageHint"};
  std::optional<data::PlayerPublic> _player;
  ShownItem _friendship;
  data::FriendStatus _friendStatus = data::FriendStatus::NotFriend;
  std::optional<double> _cooldownEnd;  // in real time
  std::int64_t _shownSeconds = -1;     // of the cooldown
};

}  // namespace client
