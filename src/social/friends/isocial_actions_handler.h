#pragma once

#include "client.h"
#include "data/friends.h"

namespace client {

/// Hears what becomes of friendships, whichever side has acted. See SocialService.
class ISocialActionsHandler {
 public:
  virtual ~ISocialActionsHandler() = default;

  /// Another player asks to be friends.
  virtual void OnFriendshipProposed(const data::FriendshipData&) {}

  virtual void OnFriendshipAccepted(const data::FriendshipData&) {}

  /// A friendship has ended, or the player has declined a request.
  virtual void OnFriendshipAborted(const data::FriendshipAbortedData&) {}

  /// The other player has declined the request of this one.
  virtual void OnFriendshipRejected(const data::FriendshipData&) {}

  /// The player has asked another one.
  virtual void OnFriendshipRequestSent(const data::PlayerPublic&) {}

  /// Who has asked has changed his mind.
  virtual void OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData&) {}
};

}  // namespace client
