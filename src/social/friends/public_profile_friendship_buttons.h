#pragma once

#include "engine/ui/controls.h"
#include "isocial_actions_handler.h"
#include "ui/widgets/busy_guard.h"
#include "ui/widgets/floating_hint.h"
#include "util/cancellation_scope.h"

namespace client {

class IPlayerChats;
class IUIController;
class LocalizationService;
class SocialService;
class SocialSocketActions;

/// The friendship buttons on another player's profile: request, accept, cancel, chat and unfriend. They are updated
/// when either player changes the friendship.
class PublicProfileFriendshipButtons : public Component, public ISocialActionsHandler {
 public:
  PublicProfileFriendshipButtons();

  /// `cooldownSeconds` is the time until the player can send another friend request.
  void SetValue(const data::PlayerPublic& player, data::FriendStatus status, std::optional<double> cooldownSeconds);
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
  /// Does nothing if `playerId` is not the player whose profile is shown.
  void SetState(data::FriendStatus status, std::int64_t playerId, std::optional<double> cooldownSeconds);
  Task<> Reload();
  void StartCooldown(double seconds);
  void UpdateCooldown();
  void ToggleHint(const FloatingHint& hint);

  /// Returns a guard that disables all buttons until the request has completed.
  BusyGuard MakeBusyGuard();
  bool IsBusy() const { return !_unfriendButton->IsInteractable(); }

  Task<> RequestFriendship();
  Task<> AcceptFriendship();
  void ShowUnfriendDialog();
  Task<> AbortFriendship();
  void ShowCancelRequestDialog();
  Task<> CancelFriendshipRequest();
  void OpenChat();
  void CloseProfileAndOpenChat();

  Inject<SocialService> _socialService;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<IUIController> _uiController;
  Inject<LocalizationService> _localizationService;
  Inject<IPlayerChats> _chats;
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
  CancellationScope _reloadCancellation;
  data::FriendStatus _friendStatus = data::FriendStatus::NotFriend;
  std::optional<double> _cooldownEnd;         // on the real-time clock
  std::optional<std::int64_t> _shownSeconds;  // remaining cooldown as currently displayed
};

}  // namespace client
