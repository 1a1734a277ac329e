/*
 * Loads the account's provider bindings after sign-in, and carries out the two requests that end
 * the current session: switching to another account and deleting this one. The providers read the
 * bindings back through Bindings(), so IsBound here asks them rather than looking at the data
 * itself. Both session requests push a waiting screen first, and remove it themselves only on
 * failure.
 */
#include "auth_service.h"

#include <algorithm>

#include "auth_provider.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/methods/auth_server_methods.h"
#include "runtime/gameplay_events.h"
#include "runtime/iapplication_services.h"
#include "runtime/iui_controller.h"
#include "runtime/known_views.h"
#include "util/task_helper.h"

namespace client {

void AuthService::OnStart() {
  _events->SignedIn.Add(this, [this] { return UpdatePlayerBindings(); });
  // The handler only starts the refresh and doesn't wait for it.
  _socialSocketActions->ForceRefreshTokenReceived.Add(
      this, [this] { Start(_authorizedRest->TryRefreshTokenIfNeeded(AuthorizedRestService::ForceRefresh)); });
}

std::vector<AuthProvider*> AuthService::GetAvailableAuthProviders() const {
  std::vector<AuthProvider*> providers = _scope.GetAll<AuthProvider>();
  std::erase_if(providers, [](const AuthProvider* provider) { return !provider->IsAvailable(); });
  return providers;
}

std::vector<AuthProvider*> AuthService::GetPlayerBindings() const {
  std::vector<AuthProvider*> providers = _scope.GetAll<AuthProvider>();
  // Drops a provider only if it is neither available nor bound. For example, a bound Apple account
  // stays in the list on an Android phone, where Apple sign-in isn't available.
  std::erase_if(providers,
                [](const AuthProvider* provider) { return !provider->IsAvailable() && !provider->IsBound(); });
  return providers;
}

bool AuthService::IsBound() const { return std::ranges::any_of(_scope.GetAll<AuthProvider>(), &AuthProvider::IsBound); }

Task<> AuthService::UpdatePlayerBindings() {
  // Makes CheckIsGuest return false during the reload, so that a player isn't taken for a guest on
  // outdated data. Bindings() and IsBound keep the previous values until the response arrives.
  _areBindingsKnown = false;
  auto showFirstFailure = [this](const RequestResult& failure) {
    _uiController->EnqueueResultPopup(ToOperationResult(failure));
  };
  auto result = co_await RetryUntilSuccess(
      *this, [this] { return _server->GetPlayerProviderBindings(); }, /*token=*/{}, showFirstFailure);
  // The bindings and the flag are set before the event is raised, so that its handlers see the new
  // state.
  _bindings = result.Item;
  _areBindingsKnown = true;
  PlayerBindingsUpdated.Raise();
}

// Takes the strings by value, because the coroutine still needs its parameters after it has
// suspended, when a caller's temporaries could be gone.
Task<RequestResult> AuthService::ReauthenticatePlayer(std::string provider, std::string providerToken) {
  _uiController->PushScreen<WaitingScreen>();
  auto result = co_await _server->SignInFromAnotherAccount(provider, providerToken);
  if (result.Success()) {
    // Resets the client, which also closes the waiting screen.
    _applicationServices->SwitchAccount(result.Item.Token, result.Item.RefreshToken);
  } else {
    _uiController->PopScreen<WaitingScreen>();
  }
  co_return result;
}

Task<bool> AuthService::DeleteAccount() {
  _uiController->PushScreen<WaitingScreen>();
  RequestResult result = co_await _server->DeleteAccount();
  if (result.Success()) {
    _applicationServices->Logout();  // resets the client, which also closes the waiting screen
  } else {
    _uiController->PopScreen<WaitingScreen>();
  }
  bool isUnreportedError = result.Status == RequestStatus::Timeout;  // RestService reports other errors itself
  if (isUnreportedError) {
    _uiController->EnqueueResultPopup(ToOperationResult(result));
  }
  co_return result.Success();
}

}  // namespace client
