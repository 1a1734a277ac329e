#pragma once

#include <map>
#include <optional>

#include "client.h"
#include "data/player.h"
#include "engine/core/scope.h"

namespace ui {
class Control;
}  // namespace ui

namespace client {

class IUIController;
class SocialService;

/// Answers those who ask to be friends. To decline can be undone for some seconds.
class FriendRequests : public Service {
 public:
  /// What has become of an answer.
  Event<> Changed;

  /// Lets the player answer with these, unless he has. They show what is on its way.
  void ShowAnswer(std::int64_t playerId, Control& accept, Control& reject) const;

  void Accept(const data::PlayerPublic& player);
  void Reject(std::int64_t playerId);

  /// Declines at once what could still be undone.
  void ConfirmAll() { std::exchange(_end, {}).Cancel(); }

 private:
  enum class Answer { Yes, No, NoUnlessUndone };

  Task<> Await(std::int64_t playerId, Answer answer, Task<bool> sending);
  void SetAnswer(std::int64_t playerId, std::optional<Answer> answer);

  Inject<SocialService> _social;
  Inject<IUIController> _uiController;
  std::map<std::int64_t, Answer> _answers;  // by the players
  CancellationSource _end;
};

}  // namespace client
