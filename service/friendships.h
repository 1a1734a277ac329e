#pragma once

#include <map>

#include "data/friends.h"
#include "data/player.h"

namespace service {

struct Service;

/// Stores friendships and friend requests, and notifies the other player of each change.
class Friendships {
 public:
  explicit Friendships(Service& service);

  /// How long players must wait before a new request after a rejection or the end of a friendship.
  static constexpr int CooldownSeconds = 60;

  // These throw ApiError if the players' current relationship doesn't allow the action.
  void Request(std::int64_t from, std::int64_t to);
  void Accept(std::int64_t player, std::int64_t from);
  void Reject(std::int64_t player, std::int64_t from);
  data::FriendshipStatusResponse Unfriend(std::int64_t player, std::int64_t other);

  /// Does nothing if the request has been accepted in the meantime.
  data::FriendshipStatusResponse CancelRequest(std::int64_t player, std::int64_t to);

  bool AreFriends(std::int64_t player, std::int64_t other) const;

  /// Returns the friendship status as the player sees it, and how long they must wait before sending a request.
  data::FriendshipStatusResponse GetStatus(std::int64_t player, std::int64_t other) const;

  struct Relationship {
    std::int64_t other = 0;
    data::FriendStatus status = data::FriendStatus::NotFriend;
    std::int64_t time = 0;  // time of the last change, in milliseconds
  };

  /// Returns the player's friends and pending requests in both directions, newest first.
  std::vector<Relationship> GetFriendsAndRequests(std::int64_t player) const;

  struct Page {
    int count = 0;

    // These are empty for the first page.
    std::optional<std::int64_t> lastFriendTimestamp;  // timestamp of the last friend on the previous page
    std::optional<std::int64_t> previousPageTime;     // when the previous page was requested
  };

  /// Returns a page of friends, newest first. All pages after the first also include the friends who have come online
  /// since the previous page was requested, so that clients can move them up.
  data::GetFriendsResponse GetFriends(std::int64_t player, const Page& page) const;

  void OnPlayerOnline(std::int64_t player);

 private:
  void SetStatus(std::int64_t player, std::int64_t other, data::FriendStatus status, int cooldownSeconds = 0);
  void Befriend(std::int64_t player, std::int64_t other);
  void RequireStatus(std::int64_t player, std::int64_t other, data::FriendStatus status) const;
  data::FriendshipData GetFriendshipData(std::int64_t player, std::int64_t other) const;
  data::PlayerFriendPublic GetFriendInfo(std::int64_t player, std::int64_t friendshipTime) const;
  void AddNewlyOnlineFriends(std::int64_t since, std::int64_t player,
                             std::vector<data::PlayerFriendPublic>& friends) const;

  Service& _service;
  std::map<std::int64_t, std::int64_t> _lastOnlineTimes;  // by player, in milliseconds
};

}  // namespace service
