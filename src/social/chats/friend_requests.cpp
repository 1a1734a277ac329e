#include "friend_requests.h"

#include "runtime/iui_controller.h"
#include "social/friends/social_service.h"
#include "undo_popup.h"

namespace client {

void FriendRequests::Accept(const data::PlayerPublic& player) {
  SetAnswered(player.Id, true);
  Start(Await(player.Id, _social->AcceptFriendship(player)));
}

void FriendRequests::Reject(std::int64_t playerId) {
  SetAnswered(playerId, true);
  _uiController->EnqueuePopup<UndoPopup>(
      UndoPopupArguments{.OnCancel = [this, playerId] { SetAnswered(playerId, false); },
                         .OnConfirm = [this, playerId] { Start(Await(playerId, _social->RejectFriendship(playerId))); },
                         .LocalizationKey = "ui.friends.text.friend_request_deny_timer"},
      {.cancellation = _end});
}

/// If it has not worked, the player can answer again.
Task<> FriendRequests::Await(std::int64_t playerId, Task<bool> answer) {
  co_await std::move(answer);
  SetAnswered(playerId, false);
}

void FriendRequests::SetAnswered(std::int64_t playerId, bool isAnswered) {
  if (isAnswered) {
    _answered.insert(playerId);
  } else {
    _answered.erase(playerId);
  }
  Changed.Raise();
}

}  // namespace client
