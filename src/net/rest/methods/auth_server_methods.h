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
  Task<RequestResultOf<data::TokenResponse>> SignIn(std::string authProvider, std::string providerToken);
  Task<RequestResultOf<data::TokenResponse>> SignInFromAnotherAccount(std::string authProvider,
                                                                      std::string providerToken);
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
