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

/// An external service that players can sign in with, such as VK or Apple.
class AuthProvider : public Service {
 public:
  /// Returns the name that the server uses for this provider.
  virtual std::string Name() const = 0;

  /// Returns true if players can sign in with this provider on this device.
  virtual bool IsAvailable() const = 0;

  /// Returns true if the player's account is bound to this provider.
  bool IsBound() const;

  /// Lets the player sign in with the provider. Returns a token that proves the player's identity to the server.
  Task<OperationResultOf<std::string>> TryGetToken();

  /// Binds the player's account to this provider. If the provider is already bound to another account, asks the player
  /// whether to switch to that account.
  Task<OperationResult> TryBind();

 protected:
  /// Lets the player sign in, and returns the token. If that fails, throws or returns an empty string.
  virtual Task<std::string> GetToken() = 0;

  virtual bool IsBoundIn(const data::PlayerProviderBindings& bindings) const = 0;

 private:
  Task<OperationResult> AuthorizeToAnotherAccount(std::string providerToken);

  Inject<AuthServerMethods> _server;
  InjectLazy<AuthService> _authService;
  Inject<AnalService> _analytics;
  InjectOptional<IAccountSwitchPrompt> _accountSwitchPrompt;
};

}  // namespace client
