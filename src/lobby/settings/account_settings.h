#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class AuthService;
class IUIController;

/// Shows a button for each sign-in provider that is available on this device or already bound to the player's account.
class PlayerBindingsSettingsController : public Component {
 public:
  PlayerBindingsSettingsController();

  void OnCreate() override { ShowBindings(); }

 private:
  void ShowBindings();

  Inject<AuthService> _authService;
  Child<Node> _authProviders{"authProviders"};
};

/// The button that deletes the player's account, after asking for confirmation.
class AccountManagementSettingsController : public Component {
 public:
  AccountManagementSettingsController();

 private:
  Task<> DeleteAccount();

  Inject<IUIController> _uiController;
  Inject<AuthService> _authService;
  Child<Button> _deleteAccountButton{"deleteAccount"};
};

}  // namespace client
