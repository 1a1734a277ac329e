#include "auth_server_methods.h"

#include "data/player.h"
#include "data/sign_in.h"
#include "net/rest/authorized_rest_service.h"
#include "runtime/iapplication_services.h"
#include "util/result_keys.h"

namespace client {

Task<RequestResultOf<data::TokenResponse>> AuthServerMethods::SignIn(std::string authProvider,
                                                                     std::string providerToken) {
  data::AuthSignInRequest request{std::move(authProvider), std::move(providerToken)};
  return _rest->Ensure<data::TokenResponse>(
      {.url = "/auth/signIn", .body = AsBody(request), .mayNeedCaptcha = true, .isUnseen = true});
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

Task<RequestResultOf<data::PlayerProviderBindings>> AuthServerMethods::GetPlayerProviderBindings() {
  return _rest->Ask<data::PlayerProviderBindings>({.url = "/auth/bindings", .method = "GET", .isQuiet = true});
}

/// To other calls the same refusal may mean somebody else.
Task<RequestResultOf<data::CurrentPlayer>> AuthServerMethods::GetCurrentPlayer(CancellationToken token) {
  auto player = co_await _rest->Ask<data::CurrentPlayer>(
      {.url = "/auth/player", .method = "GET", .expectedKeys = {ResultKeys::PlayerDoesNotExist}}, token);
  if (player.HasError(ResultKeys::PlayerDoesNotExist)) {
    _application->Logout();
  }
  co_return player;
}

Task<RequestResult> AuthServerMethods::DeleteAccount() {
  return _rest->Ensure({.url = "/auth/deleteAccount", .doneKeys = {ResultKeys::PlayerDoesNotExist}});
}

}  // namespace client
