#pragma once

#include "engine/ui/controls.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

class AuthProvider;
class AuthService;
class IUIController;

/// A button that binds the player's account to a sign-in provider.
class AuthProviderButton : public Component {
 public:
  AuthProviderButton() { _bindButton->Clicked.Add(this, &AuthProviderButton::Bind); }

  /// Throws std::out_of_range if the provider is unknown.
  void Initialize(AuthProvider& provider);

 private:
  Task<> Bind();
  void ShowLoading(bool isLoading);

  Inject<AuthService> _authService;
  Inject<IUIController> _uiController;
  Child<Button> _bindButton{"bind"};
  Child<States> _icon{"icon"};
  Child<LocalizedText> _text{"text"};
  Child<Node> _loader{"loading"};
  Child<Node> _successIcon{"success"};
  AuthProvider* _provider = nullptr;
};

}  // namespace client
