#pragma once

#include "client.h"
#include "data/rooms.h"
#include "engine/core/scope.h"

namespace client {

/// Makes all that is there for one room, inside the gameplay scope.
class IGameRoomScope {
 public:
  virtual ~IGameRoomScope() = default;

  /// Whoever has asked for it ends it.
  virtual Scope& Begin(data::RoomType type) = 0;

  /// The same for a card game that was written down. Nobody can play there.
  virtual Scope& BeginReplay() = 0;
};

}  // namespace client
