/*
 * Shows the sign-in providers as buttons and runs the deletion of the account. The buttons are
 * rebuilt from scratch on creation and on each PlayerBindingsUpdated, so no button outlives the
 * list it was made from.
 */
#include "account_settings.h"

#include "auth_provider_button.h"
#include "delete_account_dialog.h"
#include "services/sign_in/auth_provider.h"
#include "services/sign_in/auth_service.h"

namespace client {

PlayerBindingsSettingsController::PlayerBindingsSettingsController() {
  _authService->PlayerBindingsUpdated.Add(this, &PlayerBindingsSettingsController::ShowBindings);
}

void PlayerBindingsSettingsController::ShowBindings() {
  _authProviders->DestroyChildren();
  for (AuthProvider* provider : _authService->GetPlayerBindings()) {
    Make<AuthProviderButton>(*_authProviders).Initialize(*provider);
  }
  // An empty list hides the whole section, and a later call with providers shows it again.
  SetActive(!_authProviders->Children().empty());
}

AccountManagementSettingsController::AccountManagementSettingsController() {
  _deleteAccountButton->Clicked.Add(this, &AccountManagementSettingsController::DeleteAccount);
}

Task<> AccountManagementSettingsController::DeleteAccount() {
  auto* dialog = _uiController->PushScreen<DeleteAccountDialog>();
  // The account stays if there is no dialog or if it closes without confirmation, which gives
  // false.
  if (dialog && co_await dialog->WaitForDeletion()) {
    co_await _authService->DeleteAccount();
  }
}

}  // namespace client
