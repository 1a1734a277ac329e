#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct BindWithAccountCheckResponse;
struct CurrentPlayer;
struct PlayerProviderBindings;
struct TokenResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;
class IApplicationServices;

/// Signs the player in, links their account to other sign-in services, and deletes the account.
class AuthServerMethods : public Service {
 public:
  /// Signs in at startup, when no player is signed in.
  Task<RequestResultOf<data::TokenResponse>> SignIn(std::string authProvider, std::string providerToken);

  /// Signs in to the account that `providerToken` belongs to, although the player is already signed in.
  Task<RequestResultOf<data::TokenResponse>> SignInFromAnotherAccount(std::string authProvider,
                                                                      std::string providerToken);

  /// Links the player's account to a sign-in service, unless another account is already linked to it.
  Task<RequestResultOf<data::BindWithAccountCheckResponse>> BindWithAccountCheck(std::string authProvider,
                                                                                 std::string providerToken);
  Task<RequestResultOf<data::PlayerProviderBindings>> GetPlayerProviderBindings();
  Task<RequestResultOf<data::CurrentPlayer>> GetCurrentPlayer(CancellationToken token = {});
  Task<RequestResult> DeleteAccount();

 private:
  Inject<AuthorizedRestService> _rest;
  InjectLazy<IApplicationServices> _application;
};

}  // namespace client
