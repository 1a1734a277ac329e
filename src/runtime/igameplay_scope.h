#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Makes all that is there for one player, inside the core scope. It ends with a reset, and with a ban.
class IGameplayScope {
 public:
  virtual ~IGameplayScope() = default;

  virtual Scope& Begin() = 0;
  virtual void End() = 0;
};

}  // namespace client
