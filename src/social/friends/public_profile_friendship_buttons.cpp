/*
 * Shows the buttons that fit the friendship between the local player and the player of an open
 * profile. SetValue() supplies the player and the first status. Later changes come from
 * SocialService notifications, from the replies to requests made here, and from Reload(), and they
 * all pass through SetState(), which chooses the visible buttons. If the status carries a
 * cooldown, OnUpdate() counts it down and then calls SetState() again to offer the request button.
 */
#include "public_profile_friendship_buttons.h"

#include "net/hubs/social_socket_actions.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "runtime/igame_room_actions.h"
#include "services/texts/localization_service.h"
#include "social_service.h"
#include "ui/framework/configurable_dialog.h"
#include "ui/widgets/countdown_timer.h"
#include "util/task_helper.h"
#include "util/text_helper.h"

namespace client {

using enum data::FriendStatus;

PublicProfileFriendshipButtons::PublicProfileFriendshipButtons() {
  _addFriendButton->Clicked.Add(this, &PublicProfileFriendshipButtons::RequestFriendship);
  _acceptFriendButton->Clicked.Add(this, &PublicProfileFriendshipButtons::AcceptFriendship);
  _unfriendButton->Clicked.Add(this, &PublicProfileFriendshipButtons::ShowUnfriendDialog);
  _cancelRequestButton->Clicked.Add(this, &PublicProfileFriendshipButtons::ShowCancelRequestDialog);
  _messageButton->Clicked.Add(this, &PublicProfileFriendshipButtons::OpenChat);
  _addFriendCooldownButton->Clicked.Add(this, [this] { ToggleHint(*_addFriendCooldownHint); });
  _waitingButton->Clicked.Add(this, [this] { ToggleHint(*_waitingHint); });
  _socialSocketActions->ResyncNeeded.Add(this, &PublicProfileFriendshipButtons::Reload);
  _waitingHint->SetValue("ui.profile.hint.friend_request_no_answer");
  // `_cancelRequestButton` is inside `_waitingButton`, so it is hidden with it.
  for (Button* button : {&*_unfriendButton, &*_waitingButton, &*_addFriendButton, &*_acceptFriendButton,
                         &*_addFriendCooldownButton, &*_messageButton}) {
    // Nothing is visible until SetValue() supplies a player, because SetState() returns early
    // without one.
    button->SetActive(false);
  }
}

/// Requests the current friendship status from the server, because notifications may have been lost.
Task<> PublicProfileFriendshipButtons::Reload() {
  // ResyncNeeded stays connected while the component is disabled, so this can be called when there
  // is nothing to update.
  if (!_player || !GetNode().IsShown()) {
    co_return;
  }
  // Copied because SetValue() may change `_player` during the wait. SetState() then drops the
  // answer, which belongs to the earlier player.
  std::int64_t playerId = _player->Id;
  // Stops the retries of an earlier reload, so that two of them do not compete to set the state.
  _reloadCancellation.CancelPending();
  auto friendship = co_await RetryUntilSuccess(
      *this, [=, this] { return _socialService->GetFriendship(playerId); }, _reloadCancellation.Token());
  SetState(friendship->Status, playerId, friendship->Cooldown);
}

void PublicProfileFriendshipButtons::OnEnable() { _socialService->SocialActionsHandlers.Add(this); }

// While disabled, the component receives no friendship notifications, and a reload that is still
// retrying is cancelled.
void PublicProfileFriendshipButtons::OnDisable() {
  _socialService->SocialActionsHandlers.Remove(this);
  _reloadCancellation.CancelPending();
}

void PublicProfileFriendshipButtons::SetValue(const data::PlayerPublic& player, data::FriendStatus status,
                                              std::optional<double> cooldownSeconds) {
  // Must be set before SetState(), which ignores any id other than that of `_player`.
  _player = player;
  SetState(status, player.Id, cooldownSeconds);
}

void PublicProfileFriendshipButtons::SetState(data::FriendStatus status, std::int64_t playerId,
                                              std::optional<double> cooldownSeconds) {
  // Notifications may concern any player, so those about someone else are dropped here.
  // FriendIdOf() gives 0 for an unknown player, which does not match a real id either.
  if (!_player || playerId != _player->Id) {
    return;
  }
  // Only these three statuses can make the player wait. RequestRejected with 30 seconds shows the
  // cooldown button, and without a cooldown it shows the request button. NotFriend shows the
  // request button even if a cooldown is passed.
  bool canHaveCooldown = status == RequestRejected || status == FriendshipAborted || status == RequestCanceled;
  bool canRequest = status == NotFriend || canHaveCooldown;
  bool hasToWait = canHaveCooldown && cooldownSeconds;
  _friendStatus = status;
  // Drops the countdown of the previous status. Otherwise OnUpdate() would go on with it after,
  // for example, the request had been accepted.
  _cooldownEnd.reset();
  if (hasToWait) {
    StartCooldown(*cooldownSeconds);
  }
  _addFriendButton->SetActive(canRequest && !hasToWait);
  _addFriendCooldownButton->SetActive(hasToWait);
  _acceptFriendButton->SetActive(status == RequestReceived);
  _waitingButton->SetActive(status == RequestSent);
  _messageButton->SetActive(status == Friend);
  _unfriendButton->SetActive(status == Friend);
  // An open hint may belong to a button that has just been hidden.
  for (FloatingHint* hint : {&*_addFriendCooldownHint, &*_waitingHint, &*_cantMessageHint}) {
    hint->Hide();
  }
}

void PublicProfileFriendshipButtons::StartCooldown(double seconds) {
  constexpr double SafetyMarginSeconds = 1;  // so that the next request is not sent too early
  // An end time rather than a remaining time, so the length of a frame does not matter. A cooldown
  // of 30 seconds ends 31 seconds from now, and one of 0 still lasts for the margin.
  _cooldownEnd = Loop::Current().RealTime.Now() + seconds + SafetyMarginSeconds;
  // Makes UpdateCooldown() write the hint on its next call, even if the number of seconds equals
  // the one shown last.
  _shownSeconds.reset();
}

void PublicProfileFriendshipButtons::OnUpdate() {
  if (_cooldownEnd) {
    UpdateCooldown();
  }
}

/// Shows how long the player must wait before sending another friend request. Then shows the request button.
void PublicProfileFriendshipButtons::UpdateCooldown() {
  double secondsLeft = *_cooldownEnd - Loop::Current().RealTime.Now();
  if (secondsLeft <= 0) {
    // Without a cooldown, SetState() clears `_cooldownEnd` and replaces the cooldown button with
    // the request button. `_player` has a value here, because a cooldown starts only after
    // SetState() has checked it.
    SetState(_friendStatus, _player->Id, /*cooldownSeconds=*/{});
    return;
  }
  auto wholeSeconds = static_cast<std::int64_t>(secondsLeft);
  // Rewrites the text only when the whole second changes: 12.9 and 12.1 both count as 12.
  if (_shownSeconds != wholeSeconds) {
    _shownSeconds = wholeSeconds;
    std::string time = FormatDuration(wholeSeconds);
    std::string hint = _localizationService->GetTranslation("ui.profile.hint.friend_request_cooldown");
    std::string hintWithTime = hint + ' ' + time;
    _addFriendCooldownHint->SetValue(hintWithTime, {time});  // a translation may also contain {0}
  }
}

void PublicProfileFriendshipButtons::ToggleHint(const FloatingHint& hint) {
  // Keeps at most one hint open. A second tap on the same button closes its hint, and a tap on
  // another button replaces it.
  for (FloatingHint* other : {&*_addFriendCooldownHint, &*_waitingHint, &*_cantMessageHint}) {
    if (other == &hint) {
      other->Toggle();
    } else {
      other->Hide();
    }
  }
}

/// Leaves out `_cancelRequestButton`, because CancelFriendshipRequest() does nothing while another request is running.
BusyGuard PublicProfileFriendshipButtons::MakeBusyGuard() {
  return BusyGuard({&*_addFriendButton, &*_addFriendCooldownButton, &*_acceptFriendButton, &*_waitingButton,
                    &*_unfriendButton, &*_messageButton});
}

void PublicProfileFriendshipButtons::OnFriendshipProposed(const data::FriendshipData& data) {
  SetState(RequestReceived, FriendIdOf(data), /*cooldownSeconds=*/{});
}

void PublicProfileFriendshipButtons::OnFriendshipAccepted(const data::FriendshipData& data) {
  SetState(Friend, FriendIdOf(data), /*cooldownSeconds=*/{});
}

void PublicProfileFriendshipButtons::OnFriendshipAborted(const data::FriendshipAbortedData& data) {
  SetState(FriendshipAborted, data.PlayerId, data.CooldownSeconds);
}

void PublicProfileFriendshipButtons::OnFriendshipRejected(const data::FriendshipData& data) {
  SetState(RequestRejected, FriendIdOf(data), data.CooldownSeconds);
}

void PublicProfileFriendshipButtons::OnFriendshipRequestSent(const data::PlayerPublic& player) {
  SetState(RequestSent, player.Id, /*cooldownSeconds=*/{});
}

void PublicProfileFriendshipButtons::OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data) {
  // No cooldown is passed, so the request button appears at once.
  SetState(RequestCanceled, data.PlayerId, /*cooldownSeconds=*/{});
}

/// Ignores the result, because SocialService also notifies this component of the change.
Task<> PublicProfileFriendshipButtons::RequestFriendship() {
  // A local variable of the coroutine, so the guard lasts through the wait and ends with the
  // request.
  BusyGuard busy = MakeBusyGuard();
  co_await _socialService->RequestFriendship(*_player);
}

Task<> PublicProfileFriendshipButtons::AcceptFriendship() {
  BusyGuard busy = MakeBusyGuard();
  co_await _socialService->AcceptFriendship(*_player);
}

void PublicProfileFriendshipButtons::ShowUnfriendDialog() {
  // The dialog can outlive this component. The weak reference then turns the button into a no-op.
  auto unfriend = [self = WeakRef(this)] {
    if (self) {
      Start(self->AbortFriendship());
    }
  };
  ConfigurableDialog::Show(*_uiController, {.HeaderTextKey = "ui.modal.title.friend_delete",
                                            .BodyTextKey = "ui.modal.text.friend_delete",
                                            .BodyTextParams = {EscapeMarkup(_player->Name)},
                                            .Buttons = {{.TextKey = "ui.modal.button.cancel"},
                                                        {.TextKey = "ui.modal.button.friend_delete_accept",
                                                         .Color = ColoredButtonColor::Red,
                                                         .OnClickAction = unfriend}}});
}

Task<> PublicProfileFriendshipButtons::AbortFriendship() {
  std::int64_t playerId = _player->Id;
  if (IsBusy()) {
    co_return;  // the player has tapped twice while the dialog was closing
  }
  BusyGuard busy = MakeBusyGuard();
  // Uses the id copied before the wait, so the reply is applied only if the same player is still
  // shown. Without a response, the buttons stay as they were.
  if (auto response = co_await _socialService->AbortFriendship(playerId)) {
    SetState(response->Status, playerId, response->Cooldown);
  }
}

void PublicProfileFriendshipButtons::ShowCancelRequestDialog() {
  auto cancelRequest = [self = WeakRef(this)] {
    if (self) {
      Start(self->CancelFriendshipRequest());
    }
  };
  ConfigurableDialogSettings question = CancelFriendRequest(*_localizationService, _player->Name, cancelRequest);
  ConfigurableDialog::Show(*_uiController, question);
}

/// If the other player has already accepted the request, the server still responds with RequestSent. It reports the new
/// friendship in a separate notification.
Task<> PublicProfileFriendshipButtons::CancelFriendshipRequest() {
  std::int64_t playerId = _player->Id;
  if (IsBusy()) {
    co_return;
  }
  BusyGuard busy = MakeBusyGuard();
  auto response = co_await _socialService->CancelFriendshipRequest(playerId);
  // A missing response or RequestSent leaves the buttons alone. If the request was in fact
  // accepted, OnFriendshipAccepted() switches them to the friend state.
  bool isCancelled = response && response->Status != RequestSent;
  if (isCancelled) {
    SetState(response->Status, playerId, response->Cooldown);
  }
}

void PublicProfileFriendshipButtons::OpenChat() {
  // Looked up at each tap, because there may be no room. A null result counts as not being in a
  // game.
  auto* room = GetScope()->Find<IGameRoomActions>();
  bool isInGame = room && room->GameScreen();
  if (!IsFriend()) {
    _cantMessageHint->SetValue("ui.profile.hint.cant_message_not_friends");
    ToggleHint(*_cantMessageHint);
  } else if (isInGame) {
    _cantMessageHint->SetValue("ui.profile.hint.cant_message_in_game");
    ToggleHint(*_cantMessageHint);
  } else {
    CloseProfileAndOpenChat();
  }
}

/// Copies the members that it needs, because closing the profile destroys this object.
void PublicProfileFriendshipButtons::CloseProfileAndOpenChat() {
  const data::PlayerPublic player = *_player;
  IPlayerChats& chats = *_chats;
  _uiController->PopScreen<PublicProfileDialog>();
  chats.OpenChatWithPlayer(player);
}

}  // namespace client
