#pragma once

namespace client {

/// What the rest of the client asks of the room in which the player sits.
class IGameRoomActions {
 public:
  virtual ~IGameRoomActions() = default;

  /// Whether a match goes on there, or the players are being checked for one.
  virtual bool IsInActiveGameplayOrChecking() const = 0;
};

}  // namespace client
