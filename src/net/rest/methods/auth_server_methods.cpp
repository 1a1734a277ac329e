/*
 * Builds the account requests and hands them to AuthorizedRestService, where the kind of call and
 * its flags determine how errors and repeats are treated. Calls that sign in, link or delete go
 * through SendIdempotent, and the two reads go through Query. GetCurrentPlayer is the only
 * coroutine here, because it has to look at the result before its caller does. The others just
 * return the service's task.
 */
#include "auth_server_methods.h"

#include "data/player.h"
#include "data/sign_in.h"
#include "net/rest/authorized_rest_service.h"
#include "runtime/iapplication_services.h"
#include "util/result_keys.h"

namespace client {

/// Has no visible effect, because no player's data is on the screen yet.
Task<RequestResultOf<data::TokenResponse>> AuthServerMethods::SignIn(std::string authProvider,
                                                                     std::string providerToken) {
  data::AuthSignInRequest request{std::move(authProvider), std::move(providerToken)};
  return _rest->SendIdempotent<data::TokenResponse>(
      {.url = "/auth/signIn", .body = ToJsonBody(request), .canShowCaptcha = true, .hasVisibleEffect = false});
}

// Unlike SignIn, does not turn `hasVisibleEffect` off, because the data of the current player may
// already be on the screen.
Task<RequestResultOf<data::TokenResponse>> AuthServerMethods::SignInFromAnotherAccount(std::string authProvider,
                                                                                       std::string providerToken) {
  data::AuthSignInRequest request{std::move(authProvider), std::move(providerToken)};
  return _rest->SendIdempotent<data::TokenResponse>(
      {.url = "/auth/signInFromAnotherAccount", .body = ToJsonBody(request), .canShowCaptcha = true});
}

Task<RequestResultOf<data::BindWithAccountCheckResponse>> AuthServerMethods::BindWithAccountCheck(
    std::string authProvider, std::string providerToken) {
  data::AuthSignInRequest request{std::move(authProvider), std::move(providerToken)};
  return _rest->SendIdempotent<data::BindWithAccountCheckResponse>(
      {.url = "/auth/bindWithAccountCheck", .body = ToJsonBody(request)});
}

// The request is quiet, so callers have to check the result themselves to notice a failure.
Task<RequestResultOf<data::PlayerProviderBindings>> AuthServerMethods::GetPlayerProviderBindings() {
  return _rest->Query<data::PlayerProviderBindings>({.url = "/auth/bindings", .method = "GET", .isQuiet = true});
}

/// Logs out if the server responds that the player does not exist. This is done only here, because in other calls the
/// error may refer to another player.
Task<RequestResultOf<data::CurrentPlayer>> AuthServerMethods::GetCurrentPlayer(CancellationToken token) {
  auto player = co_await _rest->Query<data::CurrentPlayer>(
      {.url = "/auth/player", .method = "GET", .handledErrors = {ResultKeys::PlayerDoesNotExist}}, token);
  // The error is listed in `handledErrors` above because it is dealt with here. The caller still
  // gets the failed result, but only after Logout has been called.
  if (player.HasError(ResultKeys::PlayerDoesNotExist)) {
    _application->Logout();
  }
  co_return player;
}

// If the response to a successful deletion is lost, the repeated request finds no player. That
// error therefore counts as "already done".
Task<RequestResult> AuthServerMethods::DeleteAccount() {
  return _rest->SendIdempotent({.url = "/auth/deleteAccount", .alreadyDoneErrors = {ResultKeys::PlayerDoesNotExist}});
}

}  // namespace client
