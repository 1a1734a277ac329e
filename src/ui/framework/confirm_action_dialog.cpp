#include "confirm_action_dialog.h"

#include "ui/widgets/busy_guard.h"

namespace client {

ConfirmActionDialog::ConfirmActionDialog() {
  _yesButton->Clicked.Add(this, &ConfirmActionDialog::Confirm);
  Child<Button>("no")->Clicked.Add(this, [this] {
    Close();
    ActionPerformed.Raise(false);
  });
  Closed.Add(this, [this] { ActionPerformed.Raise(false); });  // even after an answer
}

Task<> ConfirmActionDialog::Confirm() {
  AtomicBool::Guard guard(_isRunning);
  if (!guard) {
    co_return;
  }
  BusyGuard busy({&*_yesButton});
  bool result = co_await DoAction();
  ActionPerformed.Raise(result);
  Close();
}

}  // namespace client
