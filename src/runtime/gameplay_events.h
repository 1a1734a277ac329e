#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Milestones of a session. Services use them to load what they need at that point:
///
///   void GiftsService::OnStart() { _events->SignedIn.Add(this, &GiftsService::Load); }
///
/// Services are notified in registration order. The tasks they start are not awaited.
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
