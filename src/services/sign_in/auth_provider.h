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
class IAnotherAccountQuestion;

/// Another company that knows the player, by which one can sign in.
class AuthProvider : public Service {
 public:
  /// What the server calls it.
  virtual std::string Name() const = 0;

  /// Whether one can sign in with it on this device.
  virtual bool IsAvailable() const = 0;

  /// Whether the present account is bound to one there.
  bool IsBound() const;

  /// Asks it who the player is. Gives what proves that to the server.
  Task<OperationResultOf<std::string>> TryGetToken();

  /// Binds the present account. Where another one is bound already, the player is asked whether to go on with that one.
  Task<OperationResult> TryBind();

 protected:
  /// Fails, or gives an empty text, where there is none.
  virtual Task<std::string> GetToken() = 0;

  virtual bool IsBoundIn(const data::PlayerProviderBindings& bindings) const = 0;

 private:
  Task<OperationResult> AuthorizeToAnotherAccount(std::string providerToken);

  Inject<AuthServerMethods> _server;
  InjectLater<AuthService> _authService;
  Inject<AnalService> _analService;
  InjectIfAny<IAnotherAccountQuestion> _question;
};

}  // namespace client
