#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// How far the player has come into the game. What a service has to load at the start, or for the lobby, it loads when
/// it hears of that:
///
///   void GiftsService::OnStart() { _events->SignedIn.Add(this, &GiftsService::Load); }
///
/// Services hear in the order in which they are registered, and nobody waits for what they begin.
class GameplayEvents : public Service {
 public:
  /// Once, before the lobby or a table opens. The profile of the player and the features of the client are there.
  Event<> SignedIn;

  /// Whenever the player comes to the lobby, but not while the service is being worked on.
  Event<> LobbyOpened;

  Event<> LobbyClosed;
};

}  // namespace client
