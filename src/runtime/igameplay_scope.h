#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Creates and disposes the scope of the signed-in player, a child of the core scope. A client reset or a ban ends it.
class IGameplayScope {
 public:
  virtual ~IGameplayScope() = default;

  virtual Scope& Begin() = 0;
  virtual void End() = 0;
};

}  // namespace client
