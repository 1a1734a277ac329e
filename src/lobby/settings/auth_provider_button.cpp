#include "auth_provider_button.h"

#include "runtime/iui_controller.h"
#include "services/sign_in/auth_provider.h"
#include "services/sign_in/auth_service.h"

namespace client {

void AuthProviderButton::Initialize(AuthProvider& provider) {
  static const std::map<std::string, std::string> KeyPrefixes = {{"google_play", "ui.settings.text.account_gpg"},
                                                                 {"vkid_vk", "ui.settings.text.account_vk"},
                                                                 {"vkid_ok", "ui.settings.text.account_ok"},
                                                                 {"apple_oauth", "ui.settings.text.account_apple"},
                                                                 {"telegram_oauth", "ui.settings.text.account_tg"}};
  bool areBindingsKnown = _authService->AreBindingsKnown();
  bool isBound = areBindingsKnown && provider.IsBound();
  _provider = &provider;
  _icon->ApplyItems(provider.Name());  // selects the provider's logo
  if (areBindingsKnown) {
    std::string keySuffix = isBound ? "_bound" : "_bind";
    _text->SetText(KeyPrefixes.at(provider.Name()) + keySuffix);
  }
  _successIcon->SetActive(isBound);
  _bindButton->SetInteractable(areBindingsKnown && !isBound);
  _loader->SetActive(!areBindingsKnown);
}

void AuthProviderButton::ShowLoading(bool isLoading) {
  _loader->SetActive(isLoading);
  _bindButton->SetInteractable(!isLoading);
}

/// If the player closes the settings, this task ends, but the provider still binds the account. On success, a new
/// button replaces this one.
Task<> AuthProviderButton::Bind() {
  ShowLoading(true);
  OperationResult result = co_await _provider->TryBind();
  ShowLoading(false);
  if (!result.Success && !result.Key.empty()) {  // without a key, a popup offers to switch to another account
    _uiController->EnqueueResultPopup(result);
  }
}

}  // namespace client
