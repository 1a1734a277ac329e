/*
 * Fills a sign-in button from its provider and switches between three indicators, at most one of
 * which is visible. Clicks pass on the provider that Initialize() stored, or null before that.
 */
#include "preloader_screen_auth_button.h"

#include "engine/scene/motion.h"
#include "services/sign_in/auth_provider.h"

namespace client {

PreloaderScreenAuthButton::PreloaderScreenAuthButton() {
  _button->Clicked.Add(this, [this] { Clicked.Raise(_provider); });
  ResetStates();
}

void PreloaderScreenAuthButton::Initialize(AuthProvider& provider) {
  static const std::map<std::string, std::string> Names = {{"google_play", "Google Play"},
                                                           {"vkid_vk", "VK"},
                                                           {"vkid_ok", "OK"},
                                                           {"apple_oauth", "Apple"},
                                                           {"telegram_oauth", "Telegram"}};
  // A name missing from the table throws here, before the icon and _provider change.
  _name->SetText(Names.at(provider.Name()));
  _icon->ApplyItems(provider.Name());  // selects the provider's logo
  _provider = &provider;
}

void PreloaderScreenAuthButton::Show(const Node* indicator) {
  for (Node* node : {&*_loader, &*_error, &*_success}) {
    // A null indicator matches no node, so this hides all three.
    node->SetActive(node == indicator);
  }
}

void PreloaderScreenAuthButton::ShowBriefly(const Node& indicator) {
  constexpr float Seconds = 1.5f;
  Show(&indicator);
  // Ends with no indicator, so a result doesn't stay on the button.
  Play().Wait(Seconds).Then([this] { ResetStates(); }).InRealTime();
}

}  // namespace client
