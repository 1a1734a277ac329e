#pragma once

#include "dialog_base.h"
#include "util/atomic_bool.h"

namespace client {

/// Asks before it does something. Its template has the buttons "yes" and "no".
class ConfirmActionDialog : public DialogBase {
 public:
  /// How it has ended. After an answer comes one more, false, when the dialog has closed.
  Event<bool> ActionPerformed;

 protected:
  ConfirmActionDialog();

  /// Gives what is to be told. If it fails, the dialog stays.
  virtual Task<bool> DoAction() = 0;

 private:
  Task<> Confirm();

  Child<Button> _yes{"yes"};
  AtomicBool _isRunning;
};

}  // namespace client
