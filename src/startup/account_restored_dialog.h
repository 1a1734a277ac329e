#pragma once

#include "engine/ui/controls.h"
#include "ui/framework/dialog_base.h"

namespace client {

/// Greets a player who had deleted the account.
class AccountRestoredDialog : public DialogBase {
 public:
  AccountRestoredDialog() {
    Child<Button>("play")->Clicked.Add(this, [this] { Close(); });
  }
};

}  // namespace client
