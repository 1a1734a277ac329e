#include "confirm_action_dialog.h"

#include "ui/widgets/busy.h"

namespace client {

ConfirmActionDialog::ConfirmActionDialog() {
  _yes->Clicked.Add(this, &ConfirmActionDialog::Confirm);
  Child<Button>("no")->Clicked.Add(this, [this] {
    Close();
    ActionPerformed.Raise(false);
  });
  Closed.Add(this, [this] { ActionPerformed.Raise(false); });
}

Task<> ConfirmActionDialog::Confirm() {
  AtomicBool::Run run(_isRunning);
  if (!run) {
    co_return;
  }
  Busy busy({&*_yes});
  bool result = co_await DoAction();
  ActionPerformed.Raise(result);
  Close();
}

}  // namespace client
