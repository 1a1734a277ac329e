#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Events at the milestones of a session. Services use them to load data when it is needed:
///
///   void GiftsService::OnStart() { _events->SignedIn.Add(this, &GiftsService::Load); }
///
/// Handlers are called in registration order. If they are coroutines, nothing waits for them to finish.
class GameplayEvents : public Service {
 public:
  /// Raised once, before the lobby or a table opens. By then, the player's profile and the feature configuration have
  /// loaded.
  Event<> SignedIn;

  /// Raised whenever the lobby opens. During maintenance, this is delayed until the maintenance ends.
  Event<> LobbyOpened;

  Event<> LobbyClosed;
};

}  // namespace client
