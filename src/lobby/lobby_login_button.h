#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

class AuthService;
class ISettingsDoor;

/// Leads guests to where they can bind their account, as long as there is a way to do so on this device.
class LobbyLoginButton : public Component {
 public:
  LobbyLoginButton();

 private:
  void Refresh();

  Inject<AuthService> _authService;
  Inject<ISettingsDoor> _settingsDoor;
  Child<Node> _container{"container"};
};

}  // namespace client
