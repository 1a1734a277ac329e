#include "auth_provider_button.h"

#include "runtime/iui_controller.h"
#include "services/sign_in/auth_provider.h"

namespace client {

void AuthProviderButton::Initialize(AuthProvider& provider) {
  static const std::map<std::string, std::string> Texts = {{"google_play", "ui.settings.text.account_gpg"},
                                                           {"vkid_vk", "ui.settings.text.account_vk"},
                                                           {"vkid_ok", "ui.settings.text.account_ok"},
                                                           {"apple_oauth", "ui.settings.text.account_apple"},
                                                           {"telegram_oauth", "ui.settings.text.account_tg"}};
  bool isBound = provider.IsBound();
  _provider = &provider;
  _sign->ApplyItems(provider.Name());
  _text->SetText(Texts.at(provider.Name()) + (isBound ? "_bound" : "_bind"));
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

}  // namespace client
