#pragma once

#include "client.h"
#include "data/friends.h"

namespace client {

/// Receives changes to the local player's friendships and friend requests. See SocialService.
class ISocialActionsHandler {
 public:
  virtual ~ISocialActionsHandler() = default;

  /// Another player sent a friend request to the local player.
  virtual void OnFriendshipProposed(const data::FriendshipData&) {}

  virtual void OnFriendshipAccepted(const data::FriendshipData&) {}

  /// A friendship ended, or the local player rejected a friend request.
  virtual void OnFriendshipAborted(const data::FriendshipAbortedData&) {}

  /// Another player rejected the local player's friend request.
  virtual void OnFriendshipRejected(const data::FriendshipData&) {}

  virtual void OnFriendshipRequestSent(const data::PlayerPublic&) {}

  /// The sender withdrew a friend request.
  virtual void OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData&) {}
};

/// Returns the id of the other player, or 0 if it is unknown.
inline std::int64_t FriendIdOf(const data::FriendshipData& friendship) {
  return friendship.FriendPublicData ? friendship.FriendPublicData->Id : 0;
}

}  // namespace client
