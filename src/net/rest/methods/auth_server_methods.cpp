#include "auth_server_methods.h"

#include "data/player.h"
#include "data/sign_in.h"
#include "net/rest/authorized_rest_service.h"

namespace client {

Task<RequestResultOf<data::TokenResponse>> AuthServerMethods::SignIn(std::string authProvider,
                                                                     std::string providerToken,
                                                                     CancellationToken token) {
  data::AuthSignInRequest request{std::move(authProvider), std::move(providerToken)};
  return _rest->PostWithCaptchaCheck<data::TokenResponse>("/auth/signIn", Body(request), token);
}

Task<RequestResultOf<data::TokenResponse>> AuthServerMethods::SignInFromAnotherAccount(std::string authProvider,
                                                                                       std::string providerToken,
                                                                                       CancellationToken token) {
  data::AuthSignInRequest request{std::move(authProvider), std::move(providerToken)};
  return _rest->PostWithCaptchaCheck<data::TokenResponse>("/auth/signInFromAnotherAccount", Body(request), token);
}

Task<RequestResultOf<data::BindWithAccountCheckResponse>> AuthServerMethods::BindWithAccountCheck(
    std::string authProvider, std::string providerToken, CancellationToken token) {
  data::AuthSignInRequest request{std::move(authProvider), std::move(providerToken)};
  return _rest->Post<data::BindWithAccountCheckResponse>("/auth/bindWithAccountCheck", Body(request), token);
}

Task<RequestResultOf<data::PlayerProviderBindings>> AuthServerMethods::GetPlayerProviderBindings(
    CancellationToken token) {
  return _rest->Get<data::PlayerProviderBindings>("/auth/bindings", token);
}

Task<RequestResultOf<data::CurrentPlayer>> AuthServerMethods::GetCurrentPlayer(CancellationToken token) {
  return _rest->Get<data::CurrentPlayer>("/auth/player", token);
}

Task<RequestResult> AuthServerMethods::DeleteAccount(CancellationToken) {
  return _rest->Ensure("/auth/deleteAccount");
}

}  // namespace client
