/*
 * Implements the steps that the sign-in providers share, while derived classes supply the token
 * and the check for a binding. TryBind gets a token, sends it to the server, and then either
 * reloads the bindings or offers a switch to the account that already uses the provider. If the
 * player accepts, the same token signs in to that account.
 */
#include "auth_provider.h"

#include "auth_service.h"
#include "data/player.h"
#include "iaccount_switch_prompt.h"
#include "net/rest/methods/auth_server_methods.h"
#include "services/analytics/anal_service.h"
#include "util/result_keys.h"

namespace client {

namespace {

std::string ErrorOf(const RequestResult& result) { return result.Error ? result.Error->ToText() : ""; }

}  // namespace

bool AuthProvider::IsBound() const { return IsBoundIn(_authService->Bindings()); }

Task<OperationResultOf<std::string>> AuthProvider::TryGetToken() {
  OperationResultOf<std::string> result;
  try {
    result.Item = co_await GetToken();
  } catch (const std::exception& exception) {
    // The exception stops here and leaves Item empty, so the check below treats it like an empty
    // token.
    LogWarning("Fail get token from provider {0}, error: {1}", Name(), exception.what());
  }
  result.Success = !result.Item.empty();
  result.Key = result.Success ? "" : ResultKeys::GetAuthProviderTokenFailed;
  co_return result;
}

Task<OperationResult> AuthProvider::TryBind() {
  auto tokenResult = co_await TryGetToken();
  if (!tokenResult.Success) {
    co_return tokenResult;
  }
  auto result = co_await _server->BindWithAccountCheck(Name(), tokenResult.Item);
  if (!result.Success()) {
    LogError("Fail bind provider {0}, error: {1}", Name(), ErrorOf(result));
    co_return ToOperationResult(result.WithoutItem());
  }
  bool isBound = result.Item.Bounded;  // false if the provider's account belongs to another player
  if (isBound) {
    // Waits for the reload, so that IsBound already reflects the new binding when the caller gets
    // the result.
    co_await _authService->UpdatePlayerBindings();
  } else if (_accountSwitchPrompt) {
    // The prompt isn't awaited: this method returns with Success false while the player decides.
    // The callback therefore needs its own copy of the token.
    _accountSwitchPrompt->Show(
        result.Item.AnotherAccount.value_or(data::PlayerPublic()),
        [this, providerToken = tokenResult.Item] { return AuthorizeToAnotherAccount(providerToken); });
  }
  co_return OperationResult{.Success = isBound};
}

Task<OperationResult> AuthProvider::AuthorizeToAnotherAccount(std::string providerToken) {
  RequestResult result = co_await _authService->ReauthenticatePlayer(Name(), providerToken);
  if (result.Success()) {
    co_return OperationResult{.Success = true};
  }
  _analytics->LogLoginFailed(Name(), result.Reason());
  LogError("Error receiving token, error: {0}", ErrorOf(result));
  co_return OperationResult{.Key = ResultKeys::BindFailed};
}

}  // namespace client
