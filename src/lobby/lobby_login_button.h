#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

class AuthService;
class ISettingsNavigator;

/// A button that opens the account settings. Visible only to guests, and only if they can bind their account to a
/// sign-in provider on this device.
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
