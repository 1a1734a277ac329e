#include "preloader_screen_auth_button.h"

#include "engine/scene/motion.h"
#include "services/sign_in/auth_provider.h"

namespace client {

PreloaderScreenAuthButton::PreloaderScreenAuthButton() {
  _button->Clicked.Add(this, [this] { Clicked.Raise(_provider); });
  ResetStates();
}

void PreloaderScreenAuthButton::Initialize(AuthProvider& provider) {
  struct Look {
    const char* state;
    const char* name;
  };
  static const std::map<std::string, Look> looks = {{"google_play", {"GooglePlay", "Google Play"}},
                                                    {"vkid_vk", {"Vk", "VK"}},
                                                    {"vkid_ok", {"Ok", "OK"}},
                                                    {"apple_oauth", {"Apple", "Apple"}},
                                                    {"telegram_oauth", {"Telegram", "Telegram"}}};
  const Look& look = looks.at(provider.Name());
  _provider = &provider;
  _look->ApplyItems(look.state);
  _name->SetText(look.name);
}

void PreloaderScreenAuthButton::Show(const Node* mark) {
  for (Node* each : {&*_loader, &*_error, &*_success}) {
    each->SetActive(each == mark);
  }
}

void PreloaderScreenAuthButton::ShowForAMoment(const Node& mark) {
  constexpr float Seconds = 1.5f;
  Show(&mark);
  Play().Wait(Seconds).Then([this] { ResetStates(); }).InRealTime();
}

}  // namespace client
