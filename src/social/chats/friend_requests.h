#pragma once

#include <set>

#include "client.h"
#include "data/player.h"
#include "engine/core/scope.h"

namespace client {

class IUIController;
class SocialService;

/// Answers those who ask to be friends. To decline can be undone for some seconds.
class FriendRequests : public Service {
 public:
  /// Whether there is an answer on its way.
  Event<> Changed;
  bool IsAnswered(std::int64_t playerId) const { return _answered.contains(playerId); }

  void Accept(const data::PlayerPublic& player);
  void Reject(std::int64_t playerId);

  /// Declines at once what could still be undone.
  void ConfirmAll() { std::exchange(_end, {}).Cancel(); }

 private:
  Task<> Await(std::int64_t playerId, Task<bool> answer);
  void SetAnswered(std::int64_t playerId, bool isAnswered);

  Inject<SocialService> _social;
  Inject<IUIController> _uiController;
  std::set<std::int64_t> _answered;
  CancellationSource _end;
};

}  // namespace client
