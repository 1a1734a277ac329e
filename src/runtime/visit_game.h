#pragma once

#include "app_runtime_config.h"
#include "data/games.h"
#include "engine/core/scope.h"

namespace client {

/// Calls `visitor` with the traits of the current game: data::QuarnGame or data::DominoGame.
template <class Visitor>
void VisitGame(core::Scope& scope, const Visitor& visitor) {
  if (scope.Get<AppRuntimeConfig>().Environment().Game == Game::Domino) {
    visitor(data::DominoGame());
  } else {
    visitor(data::QuarnGame());
  }
}

}  // namespace client
