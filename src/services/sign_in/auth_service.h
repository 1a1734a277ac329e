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

/// Knows by which other companies players can sign in, and to which of them the present account is bound.
class AuthService : public Service {
 public:
  void OnStart() override;

  Event<> PlayerBindingsUpdated;

  const data::PlayerProviderBindings& Bindings() const { return _bindings; }

  /// Those with which one can sign in on this device.
  std::vector<AuthProvider*> GetAvailableAuthProviders() const;

  /// Those with which one can sign in, and those to which the account is bound already.
  std::vector<AuthProvider*> GetPlayerBindings() const;

  bool AreBindingsKnown() const { return _areBindingsKnown; }

  /// Whether the account is bound to one that this game knows. As long as the server has not said so, the player is
  /// neither bound nor a guest.
  bool IsBound() const;
  bool CheckIsGuest() const { return _areBindingsKnown && !IsBound(); }

  /// Asks the server until it has said so. The player hears only of the first failure.
  Task<> UpdatePlayerBindings();

  // These leave the present account. Meanwhile everything is covered, and no way to a table is open: whatever the
  // player began would be lost.

  /// Goes on with another account, to which the player has proved to belong.
  Task<RequestResult> ReauthenticatePlayer(std::string provider, std::string providerToken);

  /// Logs out when it is done.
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
