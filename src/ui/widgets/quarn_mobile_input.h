#pragma once

#include "client.h"
#include "engine/ui/text_field.h"
#include "ui/framework/view_base.h"

namespace client {

/// The text field for messages, names and searches, on desktop and mobile platforms. Its template is TextInput.
class QuarnMobileInput : public TextField {
 public:
  Event<> Tapped;  // raised even if CanSend is false

  bool CanSend() const { return _canSend; }
  void SetCanSend(bool canSend) { _canSend = canSend; }  // if false, a tap does not start editing

  void OnEnable() override {
    if (_autoSelect) {
      Focus();
    }
  }

  void OnUpdate() override {
    if (IsFocused() && IsCovered(GetNode())) {
      CloseMenu();
    }
  }

  void OnClick(const Pointer& pointer) override {
    if (IsInteractable()) {
      Tapped.Raise();
    }
    if (_canSend) {
      TextField::OnClick(pointer);
    }
  }

 private:
  Setting<bool> _autoSelect{"autoSelect"};
  bool _canSend = true;
};

}  // namespace client
