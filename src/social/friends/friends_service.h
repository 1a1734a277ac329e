#pragma once

#include <unordered_map>

#include "client.h"
#include "data/friends.h"
#include "engine/core/scope.h"
#include "util/operation_result.h"

namespace client {

class SocialServerMethods;
class TimeService;

/// The friends of the player, page by page. A friend who has come online meanwhile comes once more. Who has a page
/// loaded waits for it before the next.
class FriendsService : public Service {
 public:
  using Friends = std::vector<data::PlayerFriendPublic>;

  Task<OperationResultOf<Friends>> LoadFriends(int friendsCount, CancellationToken token = {});

  /// After the last page comes an empty one.
  Task<OperationResultOf<Friends>> LoadMoreFriends(int friendsCount, CancellationToken token = {});

 private:
  void Remember(const data::GetFriendsResponse& page);

  Inject<SocialServerMethods> _server;
  Inject<TimeService> _timeService;
  std::unordered_map<std::int64_t, bool> _friendsList;  // all that have been handed out, and whether they were online
  std::optional<std::int64_t> _lastFriendshipTimestamp;
  std::optional<std::int64_t> _lastRequestTimestamp;
  bool _allFriendsLoaded = false;
};

}  // namespace client
