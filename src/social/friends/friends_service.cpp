/*
 * Loads friends in pages and remembers the online state of those already returned. LoadFriends()
 * starts over, and LoadMoreFriends() continues from the timestamps that StorePage() saved. Both
 * return a default result on failure and leave the stored state as it was.
 */
#include "friends_service.h"

#include "net/rest/methods/social_server_methods.h"
#include "runtime/time_service.h"

namespace client {

Task<OperationResultOf<FriendsService::Friends>> FriendsService::LoadFriends(int friendsCount,
                                                                             CancellationToken token) {
  auto response =
      co_await _server->GetFriendsAsync(friendsCount, /*lastFriendTimestamp=*/{}, /*lastRequestTimestamp=*/{}, token);
  if (!response.Success()) {
    co_return OperationResult();
  }
  _allFriendsLoaded = response.Item.Friends.empty();
  // Forgets the earlier friends only after the server has answered, so a failed reload does not
  // lose the current position.
  _friendsList.clear();
  // Must come before the return, which moves the friends out of the response.
  StorePage(response.Item);
  co_return {{.Success = true}, std::move(response.Item.Friends)};
}

Task<OperationResultOf<FriendsService::Friends>> FriendsService::LoadMoreFriends(int friendsCount,
                                                                                 CancellationToken token) {
  if (_allFriendsLoaded) {
    co_return {{.Success = true}};
  }
  // Only StorePage() sets this timestamp, so it is empty until a first page has been loaded.
  if (!_lastRequestTimestamp) {
    LogError("Friends was not loaded, fail load more");
    co_return OperationResult();
  }
  auto response =
      co_await _server->GetFriendsAsync(friendsCount, _lastFriendshipTimestamp, _lastRequestTimestamp, token);
  if (!response.Success()) {
    co_return OperationResult();
  }
  // Keeps known friends only if they have come online, so that lists can move them up.
  std::erase_if(response.Item.Friends,
                [this](const data::PlayerFriendPublic& player) { return !IsNewOrHasComeOnline(player); });
  _allFriendsLoaded = response.Item.Friends.empty();
  StorePage(response.Item);
  co_return {{.Success = true}, std::move(response.Item.Friends)};
}

bool FriendsService::IsNewOrHasComeOnline(const data::PlayerFriendPublic& player) const {
  auto known = _friendsList.find(player.Id);
  if (known == _friendsList.end()) {
    return true;
  }
  bool wasOnline = known->second;
  // A friend stored as offline who is now online gives true. One stored as online gives false,
  // whatever the new state is. A missing state counts as offline.
  return !wasOnline && player.IsOnline.value_or(false);
}

void FriendsService::StorePage(const data::GetFriendsResponse& page) {
  for (const data::PlayerFriendPublic& player : page.Friends) {
    _friendsList[player.Id] = player.IsOnline.value_or(false);
  }
  _lastFriendshipTimestamp = page.LastFriendTimestamp;
  _lastRequestTimestamp = _timeService->ServerTimestampMs();
}

}  // namespace client
