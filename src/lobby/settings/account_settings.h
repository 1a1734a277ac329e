#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class AuthService;
class IUIController;

/// A button for each company by which one can sign in here, or to which the account is bound already.
class PlayerBindingsSettingsController : public Component {
 public:
  PlayerBindingsSettingsController();

  void OnCreate() override { ShowBindings(); }

 private:
  void ShowBindings();

  Inject<AuthService> _authService;
  Child<Node> _authProviders{"authProviders"};
};

/// Ends the account, if the player really wants that.
class AccountManagementSettingsController : public Component {
 public:
  AccountManagementSettingsController();

 private:
  Task<> DeleteAccount();

  Inject<IUIController> _uiController;
  Inject<AuthService> _authService;
  Child<Button> _deleteAccount{"deleteAccount"};
};

}  // namespace client
