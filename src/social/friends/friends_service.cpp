#include "friends_service.h"

#include "net/rest/methods/social_server_methods.h"
#include "runtime/time_service.h"

namespace client {

Task<OperationResultOf<FriendsService::Friends>> FriendsService::LoadFriends(int friendsCount,
                                                                             CancellationToken token) {
  auto answer = co_await _server->GetFriendsAsync(friendsCount, {}, {}, token);
  if (!answer.Success()) {
    co_return OperationResult();
  }
  _allFriendsLoaded = answer.Item.Friends.empty();
  if (!_allFriendsLoaded) {
    _friendsList.clear();
    Remember(answer.Item);
  }
  co_return {{.Success = true}, std::move(answer.Item.Friends)};
}

Task<OperationResultOf<FriendsService::Friends>> FriendsService::LoadMoreFriends(int friendsCount,
                                                                                 CancellationToken token) {
  if (_allFriendsLoaded) {
    co_return {{.Success = true}};
  }
  if (!_lastRequestTimestamp) {
    LogError("Friends was not loaded, fail load more");
    co_return OperationResult();
  }
  auto answer = co_await _server->GetFriendsAsync(friendsCount, _lastFriendshipTimestamp, _lastRequestTimestamp, token);
  if (!answer.Success()) {
    co_return OperationResult();
  }
  std::erase_if(answer.Item.Friends, [this](const data::PlayerFriendPublic& one) {
    auto known = _friendsList.find(one.Id);
    return known != _friendsList.end() && (known->second || !one.IsOnline.value_or(false));
  });
  _allFriendsLoaded = answer.Item.Friends.empty();
  if (!_allFriendsLoaded) {
    Remember(answer.Item);
  }
  co_return {{.Success = true}, std::move(answer.Item.Friends)};
}

void FriendsService::Remember(const data::GetFriendsResponse& page) {
  for (const data::PlayerFriendPublic& one : page.Friends) {
    _friendsList[one.Id] = one.IsOnline.value_or(false);
  }
  _lastFriendshipTimestamp = page.LastFriendTimestamp;
  _lastRequestTimestamp = _timeService->ServerTimestampMs();
}

}  // namespace client
