#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

class AuthService;
class ISettingsNavigator;

/// Opens the account settings. Shown only to guests, and only if this device offers a way to bind their account.
class LobbyLoginButton : public Component {
 public:
  LobbyLoginButton();

 private:
  void Refresh();

  Inject<AuthService> _authService;
  Inject<ISettingsNavigator> _settingsNavigator;
  Child<Node> _container{"container"};
};

}  // namespace client
