#pragma once

#include "engine/ui/controls.h"
#include "ui/framework/dialog_base.h"

namespace client {

/// Welcomes back a player whose deleted account has been restored.
class AccountRestoredDialog : public DialogBase {
 public:
  AccountRestoredDialog() {
    Child<Button>("play")->Clicked.Add(this, [this] { Close(); });
  }
};

}  // namespace client
