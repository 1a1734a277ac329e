/*
 * Shows or hides the container, not the component's own node, once on construction and again
 * whenever the player's bindings change, so the button follows the guest state.
 */
#include "lobby_login_button.h"

#include "engine/ui/controls.h"
#include "runtime/isettings_navigator.h"
#include "services/sign_in/auth_service.h"

namespace client {

LobbyLoginButton::LobbyLoginButton() {
  Child<Button>("button")->Clicked.Add(this, [this] { _settingsNavigator->OpenSettings(SettingsPage::Account); });
  _authService->PlayerBindingsUpdated.Add(this, &LobbyLoginButton::Refresh);
  Refresh();
}

void LobbyLoginButton::Refresh() {
  _container->SetActive(_authService->CheckIsGuest() && !_authService->GetAvailableAuthProviders().empty());
}

}  // namespace client
