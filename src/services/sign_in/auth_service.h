#pragma once

#include "client.h"
#include "data/sign_in.h"
#include "engine/core/scope.h"
#include "util/operation_result.h"
#include "util/request_result.h"

namespace client {

class AuthProvider;
class AuthServerMethods;
class AuthorizedRestService;
class GameplayEvents;
class IApplicationServices;
class IUIController;
class SocialSocketActions;

/// Manages the available sign-in providers, and tracks which of them the player's account is bound to.
class AuthService : public Service {
 public:
  void OnStart() override;

  Event<> PlayerBindingsUpdated;

  const data::PlayerProviderBindings& Bindings() const { return _bindings; }

  std::vector<AuthProvider*> GetAvailableAuthProviders() const;

  /// Returns the providers that are available on this device, and those that the player's account is already bound to.
  std::vector<AuthProvider*> GetPlayerBindings() const;

  bool AreBindingsKnown() const { return _areBindingsKnown; }

  /// Returns true if the account is bound to any sign-in provider that this game supports. Until the bindings have
  /// loaded, both IsBound and CheckIsGuest return false.
  bool IsBound() const;
  bool CheckIsGuest() const { return _areBindingsKnown && !IsBound(); }

  /// Reloads the bindings, and retries until the server responds. Only the first failure is shown to the player.
  Task<> UpdatePlayerBindings();

  // These methods sign the player out of the current account. The waiting screen covers everything until they finish,
  // so that the player can't start a game that would then be interrupted.

  /// Switches to the account that `providerToken` belongs to.
  Task<RequestResult> ReauthenticatePlayer(std::string provider, std::string providerToken);

  /// Deletes the player's account, and then logs the player out. Returns false if the deletion fails.
  Task<bool> DeleteAccount();

 private:
  Inject<GameplayEvents> _events;
  Inject<AuthServerMethods> _server;
  Inject<AuthorizedRestService> _authorizedRest;
  Inject<IApplicationServices> _applicationServices;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<IUIController> _uiController;
  Scope& _scope = Scope::Current();
  data::PlayerProviderBindings _bindings;
  bool _areBindingsKnown = false;
};

}  // namespace client
