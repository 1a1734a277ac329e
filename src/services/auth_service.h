#pragma once

#include "client.h"
#include "data/sign_in.h"
#include "engine/core/scope.h"
#include "util/operation_result.h"

namespace client {

class AuthServerMethods;
class AuthorizedRestService;
class IApplicationServices;
class IUIController;
class SocialSocketActions;

/// Knows which accounts elsewhere the player has bound to this one.
class AuthService : public Service {
 public:
  void OnStart() override;

  Event<> PlayerBindingsUpdated;

  const data::PlayerProviderBindings& PlayerBindings() const { return _playerBindings; }

  /// Whether the account is bound to this device alone.
  bool CheckIsGuest() const;

  Task<> UpdatePlayerBindings(CancellationToken token = {});

  /// Goes on with another account.
  void ReauthenticatePlayer(const data::TokenResponse& response);

  Task<bool> DeleteAccount(CancellationToken token = {});

 private:
  Inject<AuthServerMethods> _serverMethods;
  Inject<AuthorizedRestService> _authorizedRest;
  Inject<IApplicationServices> _applicationServices;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<IUIController> _uiController;
  data::PlayerProviderBindings _playerBindings;
};

}  // namespace client
