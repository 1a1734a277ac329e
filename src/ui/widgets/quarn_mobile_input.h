#pragma once

#include "client.h"
#include "engine/ui/text_field.h"

namespace client {

/// Where the player writes, in either game and on every device: messages, names, and what to look for. Its template is
/// TextInput.
class QuarnMobileInput : public TextField {
 public:
  Event<> Tapped;  // also while it can't be written in

  bool CanSend() const { return _canSend; }
  void SetCanSend(bool canSend) { _canSend = canSend; }  // false: a tap does not let the player write

  void OnEnable() override {
    if (_autoSelect) {
      Select();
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
