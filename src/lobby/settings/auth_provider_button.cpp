#include "auth_provider_button.h"

#include "runtime/iui_controller.h"
#include "services/sign_in/auth_provider.h"
#include "services/sign_in/auth_service.h"

namespace client {

void AuthProviderButton::Initialize(AuthProvider& provider) {
  static const std::map<std::string, std::string> Texts = {{"google_play", "ui.settings.text.account_gpg"},
                                                           {"vkid_vk", "ui.settings.text.account_vk"},
                                                           {"vkid_ok", "ui.settings.text.account_ok"},
                                                           {"apple_oauth", "ui.settings.text.account_apple"},
                                                           {"telegram_oauth", "ui.settings.text.account_tg"}};
  bool isKnown = _authService->AreBindingsKnown();  // until they are, the button shows a loader
  bool isBound = isKnown && provider.IsBound();
  _provider = &provider;
  _icon->ApplyItems(provider.Name());
  if (isKnown) {
    _text->SetText(Texts.at(provider.Name()) + (isBound ? "_bound" : "_bind"));
  }
  _successIcon->SetActive(isBound);
  _bindButton->SetInteractable(isKnown && !isBound);
  _loader->SetActive(!isKnown);
}

void AuthProviderButton::ShowLoading(bool isLoading) {
  _loader->SetActive(isLoading);
  _bindButton->SetInteractable(!isLoading);
}

/// On success, all buttons are recreated. Closing the settings doesn't cancel the request.
Task<> AuthProviderButton::Bind() {
  ShowLoading(true);
  OperationResult result = co_await _provider->TryBind();
  ShowLoading(false);
  if (!result.Success && !result.Key.empty()) {
    _uiController->EnqueueResultPopup(result);
  }
}

}  // namespace client
