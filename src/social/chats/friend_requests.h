#pragma once

#include <map>

#include "client.h"
#include "data/player.h"
#include "engine/core/scope.h"
#include "util/cancellation_scope.h"

namespace ui {
class Control;
}  // namespace ui

namespace client {

class IApplicationServices;
class IUIController;
class SocialService;

/// Accepts and rejects friend requests. A rejection can be undone for a few seconds.
class FriendRequests : public Service {
 public:
  FriendRequests();

  /// Raised when the player answers a friend request, and when the answer has been sent or undone.
  Event<> Changed;

  /// Disables the buttons once the player has answered, and shows a spinner on the button whose answer is being sent.
  void UpdateRequestButtons(std::int64_t playerId, Control& accept, Control& reject) const;

  void Accept(const data::PlayerPublic& player);
  void Reject(std::int64_t playerId);

  /// Sends all pending rejections by closing the popups that could still undo them.
  void SendPendingRejections() { _undoCancellation.CancelPending(); }

 private:
  enum class Answer { Accept, Reject, RejectUnlessUndone };

  Task<> SendAllAnswers();
  void SendRejection(std::int64_t playerId);
  Task<> TrackAnswer(std::int64_t playerId, Answer answer, Task<bool> sendTask);
  void SetAnswer(std::int64_t playerId, Answer answer);
  void ClearAnswer(std::int64_t playerId);

  Inject<IApplicationServices> _application;
  Inject<SocialService> _social;
  Inject<IUIController> _uiController;
  std::map<std::int64_t, Answer> _answers;  // by player id
  CancellationScope _undoCancellation;
};

}  // namespace client
