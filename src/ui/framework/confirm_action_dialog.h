#pragma once

#include "dialog_base.h"
#include "util/atomic_bool.h"

namespace client {

/// Asks the player to confirm an action, then performs it. Its template must contain the buttons "yes" and "no".
class ConfirmActionDialog : public DialogBase {
 public:
  /// Raised with the result of the action, or with false if the player declines. Always raised again, with false, when
  /// the dialog closes.
  Event<bool> ActionPerformed;

 protected:
  ConfirmActionDialog();

  /// Performs the action. ActionPerformed is then raised with the returned value. If this method throws, the dialog
  /// stays open.
  virtual Task<bool> DoAction() = 0;

 private:
  Task<> Confirm();

  Child<Button> _yesButton{"yes"};
  AtomicBool _isRunning;
};

}  // namespace client
