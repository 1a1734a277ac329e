#pragma once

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

  Inject<AuthService> _authService;
  Inject<IUIController> _uiController;
  Child<Button> _bind{"bind"};
  Child<States> _sign{"sign"};
  Child<LocalizedText> _text{"text"};
  Child<Node> _loading{"loading"};
  Child<Node> _success{"success"};
  AuthProvider* _provider = nullptr;
};

}  // namespace client
