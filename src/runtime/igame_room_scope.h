#pragma once

#include "client.h"
#include "data/rooms.h"
#include "engine/core/scope.h"

namespace client {

/// Begins and ends the dependency injection scope of a game room. It is a child of the signed-in player's scope.
class IGameRoomScope {
 public:
  virtual ~IGameRoomScope() = default;

  virtual Scope& Begin(data::RoomType type) = 0;

  /// Creates a room that replays a recorded card game. The player can only watch.
  virtual Scope& BeginReplay() = 0;

  /// Closes the room's table and screen, then ends its scope. Does nothing if `room` is null.
  virtual void End(WeakRef<Scope>& room) = 0;
};

}  // namespace client
