/*
 * Keeps at most one gameplay scope running below the core scope.
 */
#pragma once

#include "client.h"
#include "runtime/igameplay_scope.h"

namespace client {

class AppRuntimeConfig;

class GameplayScope : public Service, public IGameplayScope {
 public:
  Scope& Begin() override;
  void End() override;

 private:
  Scope& _core = Scope::Current();
  Inject<AppRuntimeConfig> _config;
  // Weak, so this service doesn't keep the scope alive.
  std::weak_ptr<Scope> _scope;
};

}  // namespace client
