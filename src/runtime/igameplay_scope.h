#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Begins and ends the dependency injection scope of the signed-in player. The scope ends when the client is reset or
/// the player is banned.
class IGameplayScope {
 public:
  virtual ~IGameplayScope() = default;

  virtual Scope& Begin() = 0;
  virtual void End() = 0;
};

}  // namespace client
