#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "ui/states/states.h"

namespace client {

class AuthProvider;

/// Signs in with another company, and shows how that goes.
class PreloaderScreenAuthButton : public Component {
 public:
  PreloaderScreenAuthButton();

  Event<AuthProvider*> Clicked;

  /// Throws std::out_of_range for one that has no name here.
  void Initialize(AuthProvider& provider);

  AuthProvider& Provider() const { return *_provider; }
  void SetInteractable(bool isInteractable) { _button->SetInteractable(isInteractable); }

  void ResetStates() { Show(nullptr); }
  void ShowLoader() { Show(&*_loader); }
  void ShowError() { ShowForAMoment(*_error); }
  void ShowSuccess() { ShowForAMoment(*_success); }

 private:
  /// One of the marks, or none.
  void Show(const Node* mark);
  void ShowForAMoment(const Node& mark);

  Child<Button> _button{"button"};
  Child<States> _sign{"sign"};
  Child<Text> _name{"name"};
  Child<Node> _loader{"loader"};
  Child<Node> _error{"error"};
  Child<Node> _success{"success"};
  AuthProvider* _provider = nullptr;
};

}  // namespace client
