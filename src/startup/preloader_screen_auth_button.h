#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "ui/states/states.h"

namespace client {

class AuthProvider;

/// The button of a sign-in provider. Also shows whether the sign-in is in progress, has succeeded or has failed.
class PreloaderScreenAuthButton : public Component {
 public:
  PreloaderScreenAuthButton();

  Event<AuthProvider*> Clicked;

  /// Throws std::out_of_range if the provider has no display name.
  void Initialize(AuthProvider& provider);

  AuthProvider& Provider() const { return *_provider; }
  void SetInteractable(bool isInteractable) { _button->SetInteractable(isInteractable); }

  void ResetStates() { Show(nullptr); }
  void ShowLoader() { Show(&*_loader); }
  void ShowError() { ShowBriefly(*_error); }
  void ShowSuccess() { ShowBriefly(*_success); }

 private:
  /// Shows only this indicator, or none if it is null.
  void Show(const Node* indicator);
  void ShowBriefly(const Node& indicator);

  Child<Button> _button{"button"};
  Child<States> _icon{"icon"};
  Child<Text> _name{"name"};
  Child<Node> _loader{"loader"};
  Child<Node> _error{"error"};
  Child<Node> _success{"success"};
  AuthProvider* _provider = nullptr;
};

}  // namespace client
