#pragma once

#include <unordered_map>

#include "client.h"
#include "data/friends.h"
#include "engine/core/scope.h"
#include "util/operation_result.h"

namespace client {

class SocialServerMethods;
class TimeService;

/// Loads the player's friends page by page. A friend who has come online since the last request is returned again, so
/// that lists can move them up. Wait for each page before requesting the next one.
class FriendsService : public Service {
 public:
  using Friends = std::vector<data::PlayerFriendPublic>;

  Task<OperationResultOf<Friends>> LoadFriends(int friendsCount, CancellationToken token = {});

  /// Returns an empty page when there are no more friends.
  Task<OperationResultOf<Friends>> LoadMoreFriends(int friendsCount, CancellationToken token = {});

 private:
  bool IsNewOrHasComeOnline(const data::PlayerFriendPublic& player) const;
  void StorePage(const data::GetFriendsResponse& page);

  Inject<SocialServerMethods> _server;
  Inject<TimeService> _timeService;
  std::unordered_map<std::int64_t, bool> _friendsList;  // all friends returned so far, and whether they were online
  std::optional<std::int64_t> _lastFriendshipTimestamp;
  std::optional<std::int64_t> _lastRequestTimestamp;
  bool _allFriendsLoaded = false;
};

}  // namespace client
