#pragma once

#include "player.h"

namespace data {

/// The local player's relationship with another player.
enum class FriendStatus {
  Friend = 0,
  NotFriend = 1,
  RequestSent = 2,
  RequestReceived = 3,
  RequestRejected = 4,
  FriendshipAborted = 5,
  RequestCanceled = 6,
};

/// Sent when another player sends, accepts or rejects a friend request.
struct FriendshipData {
  std::optional<PlayerPublic> FriendPublicData;
  int CooldownSeconds = 0;  // until another request can be sent

  JSON(FriendPublicData, CooldownSeconds)
};

struct FriendshipAbortedData {
  std::int64_t PlayerId = 0;
  int CooldownSeconds = 0;

  JSON(PlayerId, CooldownSeconds)
};

struct FriendshipRequestCancelledData {
  std::int64_t PlayerId = 0;
  int FriendshipId = 0;

  JSON(PlayerId, FriendshipId)
};

struct FriendshipStatusResponse {
  FriendStatus Status = FriendStatus::Friend;
  std::optional<float> Cooldown;  // in seconds

  JSON(Status, Cooldown)
};

struct GetFriendsResponse {
  std::vector<PlayerFriendPublic> Friends;
  std::optional<std::int64_t> LastFriendTimestamp;  // cursor for the next page

  JSON(Friends, LastFriendTimestamp)
};

}  // namespace data
