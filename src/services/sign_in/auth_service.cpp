#include "auth_service.h"

#include <algorithm>

#include "auth_provider.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/methods/auth_server_methods.h"
#include "runtime/iapplication_services.h"
#include "runtime/iui_controller.h"

namespace client {

void AuthService::OnStart() {
  _socialSocketActions->ForceRefreshTokenReceived.Add(
      this, [this] { core::Start(_authorizedRest->TryRefreshTokenIfNeeded(true)); });
}

std::vector<AuthProvider*> AuthService::GetAvailableAuthProviders() const {
  std::vector<AuthProvider*> providers = _scope.GetAll<AuthProvider>();
  std::erase_if(providers, [](const AuthProvider* provider) { return !provider->IsAvailable(); });
  return providers;
}

std::vector<AuthProvider*> AuthService::GetPlayerBindings() const {
  std::vector<AuthProvider*> providers = _scope.GetAll<AuthProvider>();
  std::erase_if(providers,
                [](const AuthProvider* provider) { return !provider->IsAvailable() && !provider->IsBound(); });
  return providers;
}

bool AuthService::CheckIsGuest() const {
  return std::ranges::none_of(_scope.GetAll<AuthProvider>(), &AuthProvider::IsBound);
}

Task<> AuthService::UpdatePlayerBindings(CancellationToken token) {
  auto result = co_await _serverMethods->GetPlayerProviderBindings(token);
  if (result.Success()) {
    _bindings = result.Item;
    PlayerBindingsUpdated.Raise();
  } else if (result.Status != RequestStatus::Cancelled) {
    _uiController->EnqueueResultPopup(ToOperationResult(static_cast<const RequestResult&>(result)));
  }
}

void AuthService::ReauthenticatePlayer(const data::TokenResponse& response) {
  _applicationServices->SwitchAccount(response.Token, response.RefreshToken);
}

Task<bool> AuthService::DeleteAccount() {
  RequestResult result = co_await _serverMethods->DeleteAccount();
  if (result.Success()) {
    _applicationServices->Logout();
  } else if (result.Status == RequestStatus::Timeout) {  // all else has been told
    _uiController->EnqueueResultPopup(ToOperationResult(result));
  }
  co_return result.Success();
}

}  // namespace client
