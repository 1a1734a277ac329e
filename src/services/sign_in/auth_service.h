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

/// Manages the providers that players can sign in with, and tracks which of them the player's account is bound to.
class AuthService : public Service {
 public:
  void OnStart() override;

  Event<> PlayerBindingsUpdated;

  const data::PlayerProviderBindings& Bindings() const { return _bindings; }

  std::vector<AuthProvider*> GetAvailableAuthProviders() const;

  /// Returns the available providers and those that the account is already bound to.
  std::vector<AuthProvider*> GetPlayerBindings() const;

  bool AreBindingsKnown() const { return _areBindingsKnown; }

  /// Whether the account is bound to a provider of this game. Until the bindings have loaded, the player counts neither
  /// as bound nor as a guest.
  bool IsBound() const;
  bool CheckIsGuest() const { return _areBindingsKnown && !IsBound(); }

  /// Retries until the server responds. Only the first failure is shown to the player.
  Task<> UpdatePlayerBindings();

  // These methods leave the current account. Until they finish, the waiting screen covers everything, so that the
  // player cannot enter a table. Otherwise, the switch would end their game.

  /// Switches to the account that `providerToken` belongs to.
  Task<RequestResult> ReauthenticatePlayer(std::string provider, std::string providerToken);

  /// Logs the player out if it succeeds.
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
