#pragma once

#include "client.h"
#include "data/rooms.h"
#include "engine/core/scope.h"

namespace client {

/// Makes all that is there for one room, inside the gameplay scope.
class IGameRoomScope {
 public:
  virtual ~IGameRoomScope() = default;

  virtual Scope& Begin(data::RoomType type) = 0;

  /// Begins a room that shows a card game that was written down. Nobody can play there.
  virtual Scope& BeginReplay() = 0;

  /// Closes the table and the screen of a room, and then ends it. Does nothing if there is none.
  virtual void End(Ref<Scope>& room) = 0;
};

}  // namespace client
