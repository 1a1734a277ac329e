#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

class AuthProvider;
class AuthService;
class IUIController;

/// Binds the account to one that the player has at another company.
class AuthProviderButton : public Component {
 public:
  AuthProviderButton() { _bind->Clicked.Add(this, &AuthProviderButton::Bind); }

  /// Throws std::out_of_range for one that has no texts.
  void Initialize(AuthProvider& provider);

 private:
  Task<> Bind();
  void ShowLoading(bool isLoading);

  Inject<IUIController> _uiController;
  Child<Button> _bind{"bind"};
  Child<States> _sign{"sign"};
  Child<LocalizedText> _text{"text"};
  Child<Node> _loading{"loading"};
  Child<Node> _success{"success"};
  AuthProvider* _provider = nullptr;
};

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
