/*
 * Tracks each answer to a friend request in _answers, from the player's tap until the request to
 * the server has ended. Accept sends at once, while Reject first waits for a popup that either
 * clears the entry or sends the rejection. Each change to the map raises Changed, so that
 * listeners can refresh their buttons with UpdateRequestButtons.
 */
#include "friend_requests.h"

#include "runtime/iapplication_services.h"
#include "runtime/iui_controller.h"
#include "social/friends/social_service.h"
#include "ui/widgets/busy_guard.h"
#include "undo_popup.h"

namespace client {

FriendRequests::FriendRequests() {
  _application->AddQuitListener(*this, [this] { return SendAllAnswers(); });
}

Task<> FriendRequests::SendAllAnswers() {
  SendPendingRejections();
  // Cancelling the popups turns open rejections into requests. TrackAnswer removes an entry
  // whether its request succeeded or failed, so the map is empty once all of them have ended.
  while (!_answers.empty()) {
    co_await NextFrame();
  }
}

void FriendRequests::UpdateRequestButtons(std::int64_t playerId, Control& accept, Control& reject) const {
  auto answer = _answers.find(playerId);
  bool isAnswered = answer != _answers.end();
  accept.SetInteractable(!isAnswered);
  reject.SetInteractable(!isAnswered);
  // RejectUnlessUndone matches neither button: both are disabled, but no spinner is shown while
  // the player can still undo.
  ShowBusy(accept, isAnswered && answer->second == Answer::Accept);
  ShowBusy(reject, isAnswered && answer->second == Answer::Reject);
}

void FriendRequests::Accept(const data::PlayerPublic& player) {
  Start(TrackAnswer(player.Id, Answer::Accept, _social->AcceptFriendship(player)));
}

void FriendRequests::Reject(std::int64_t playerId) {
  SetAnswer(playerId, Answer::RejectUnlessUndone);
  _uiController->EnqueuePopup<UndoPopup>(
      UndoPopupArguments{.OnCancel = [this, playerId] { ClearAnswer(playerId); },
                         .OnConfirm = [this, playerId] { SendRejection(playerId); },
                         .LocalizationKey = "ui.friends.text.friend_request_deny_timer"},
      {.cancellation = _undoCancellation.Token()});
}

void FriendRequests::SendRejection(std::int64_t playerId) {
  // Replaces RejectUnlessUndone with Reject, which makes the spinner appear.
  Start(TrackAnswer(playerId, Answer::Reject, _social->RejectFriendship(playerId)));
}

/// Stores the player's answer while it is being sent. Clears it afterwards, so that the player can try again if the
/// request failed.
Task<> FriendRequests::TrackAnswer(std::int64_t playerId, Answer answer, Task<bool> sendTask) {
  SetAnswer(playerId, answer);
  co_await std::move(sendTask);
  ClearAnswer(playerId);
}

void FriendRequests::SetAnswer(std::int64_t playerId, Answer answer) {
  _answers[playerId] = answer;
  Changed.Raise();
}

void FriendRequests::ClearAnswer(std::int64_t playerId) {
  _answers.erase(playerId);
  Changed.Raise();
}

}  // namespace client
