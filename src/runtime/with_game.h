#pragma once

#include "app_runtime_config.h"
#include "data/games.h"
#include "engine/core/scope.h"

namespace client {

/// Chooses the game: calls `act` with the types of the one that is played, data::QuarnGame or data::DominoGame.
template <class Act>
void WithGame(core::Scope& scope, const Act& act) {
  if (scope.Get<AppRuntimeConfig>().Environment().Game == Game::Domino) {
    act(data::DominoGame());
  } else {
    act(data::QuarnGame());
  }
}

}  // namespace client
