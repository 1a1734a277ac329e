#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "util/operation_result.h"

namespace data {
struct PlayerProviderBindings;
struct PlayerPublic;
}  // namespace data

namespace client {

class AnalService;
class AuthServerMethods;
class AuthService;
class IAccountSwitchPrompt;

/// An external service that players can sign in with.
class AuthProvider : public Service {
 public:
  /// Returns the name that the server uses for the provider.
  virtual std::string Name() const = 0;

  /// Whether players can sign in with this provider on this device.
  virtual bool IsAvailable() const = 0;

  /// Whether the player's account is bound to this provider.
  bool IsBound() const;

  /// Signs in with the provider. Returns a token that proves the player's identity to the server.
  Task<OperationResultOf<std::string>> TryGetToken();

  /// Binds the player's account to this provider. If another account is already bound, asks the player whether to
  /// switch to it.
  Task<OperationResult> TryBind();

 protected:
  /// Throws or returns an empty string if there is no token.
  virtual Task<std::string> GetToken() = 0;

  virtual bool IsBoundIn(const data::PlayerProviderBindings& bindings) const = 0;

 private:
  Task<OperationResult> AuthorizeToAnotherAccount(std::string providerToken);

  Inject<AuthServerMethods> _server;
  InjectLazy<AuthService> _authService;
  Inject<AnalService> _analService;
  InjectOptional<IAccountSwitchPrompt> _accountSwitchPrompt;
};

}  // namespace client
