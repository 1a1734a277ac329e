#include "auth_server_methods.h"

#include "data/player.h"
#include "data/sign_in.h"
#include "net/rest/authorized_rest_service.h"
#include "util/result_keys.h"

namespace client {

Task<RequestResultOf<data::TokenResponse>> AuthServerMethods::SignIn(std::string authProvider,
                                                                     std::string providerToken) {
  data::AuthSignInRequest request{std::move(authProvider), std::move(providerToken)};
  return _rest->Ensure<data::TokenResponse>({.url = "/auth/signIn", .body = AsBody(request), .mayNeedCaptcha = true});
}

Task<RequestResultOf<data::TokenResponse>> AuthServerMethods::SignInFromAnotherAccount(std::string authProvider,
                                                                                       std::string providerToken) {
  data::AuthSignInRequest request{std::move(authProvider), std::move(providerToken)};
  return _rest->Ensure<data::TokenResponse>(
      {.url = "/auth/signInFromAnotherAccount", .body = AsBody(request), .mayNeedCaptcha = true});
}

Task<RequestResultOf<data::BindWithAccountCheckResponse>> AuthServerMethods::BindWithAccountCheck(
    std::string authProvider, std::string providerToken) {
  data::AuthSignInRequest request{std::move(authProvider), std::move(providerToken)};
  return _rest->Ensure<data::BindWithAccountCheckResponse>(
      {.url = "/auth/bindWithAccountCheck", .body = AsBody(request)});
}

Task<RequestResultOf<data::PlayerProviderBindings>> AuthServerMethods::GetPlayerProviderBindings(
    CancellationToken token) {
  return _rest->Get<data::PlayerProviderBindings>("/auth/bindings", token);
}

Task<RequestResultOf<data::CurrentPlayer>> AuthServerMethods::GetCurrentPlayer(CancellationToken token) {
  return _rest->Get<data::CurrentPlayer>("/auth/player", token);
}

Task<RequestResult> AuthServerMethods::DeleteAccount() {
  return _rest->Ensure({.url = "/auth/deleteAccount", .doneKeys = {ResultKeys::PlayerDoesNotExist}});
}

}  // namespace client
