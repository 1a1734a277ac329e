#include "account_settings.h"

#include "account_dialogs.h"
#include "services/sign_in/auth_provider.h"
#include "services/sign_in/auth_service.h"

namespace client {

void AuthProviderButton::Initialize(AuthProvider& provider) {
  static const std::map<std::string, std::string> texts = {{"google_play", "ui.settings.text.account_gpg"},
                                                           {"vkid_vk", "ui.settings.text.account_vk"},
                                                           {"vkid_ok", "ui.settings.text.account_ok"},
                                                           {"apple_oauth", "ui.settings.text.account_apple"},
                                                           {"telegram_oauth", "ui.settings.text.account_tg"}};
  bool isBound = provider.IsBound();
  _provider = &provider;
  _sign->ApplyItems(provider.Name());
  _text->SetText(texts.at(provider.Name()) + (isBound ? "_bound" : "_bind"));
  _success->SetActive(isBound);
  _bind->SetInteractable(!isBound);
  _loading->SetActive(false);
}

void AuthProviderButton::ShowLoading(bool isLoading) {
  _loading->SetActive(isLoading);
  _bind->SetInteractable(!isLoading);
}

/// When it has worked, all buttons are made anew. The request goes on if the settings are closed meanwhile.
Task<> AuthProviderButton::Bind() {
  ShowLoading(true);
  OperationResult result = co_await _provider->TryBind();
  ShowLoading(false);
  if (!result.Success && !result.Key.empty()) {
    _uiController->EnqueueResultPopup(result);
  }
}

PlayerBindingsSettingsController::PlayerBindingsSettingsController() {
  _authService->PlayerBindingsUpdated.Add(this, &PlayerBindingsSettingsController::ShowBindings);
}

void PlayerBindingsSettingsController::ShowBindings() {
  _authProviders->DestroyChildren();
  for (AuthProvider* provider : _authService->GetPlayerBindings()) {
    Make<AuthProviderButton>(*_authProviders).Initialize(*provider);
  }
  SetActive(!_authProviders->Children().empty());
}

AccountManagementSettingsController::AccountManagementSettingsController() {
  _deleteAccount->Clicked.Add(this, &AccountManagementSettingsController::DeleteAccount);
}

Task<> AccountManagementSettingsController::DeleteAccount() {
  auto* dialog = _uiController->PushScreen<DeleteAccountDialog>();
  if (dialog && co_await dialog->WaitForDeletion()) {
    _deleteAccount->SetInteractable(false);
    co_await _authService->DeleteAccount();
    _deleteAccount->SetInteractable(true);
  }
}

}  // namespace client
