/*
 * Registers the countdown and dialog templates and the toast view in a scope.
 */
#include "install_widgets.h"

#include "countdown.h"
#include "dialog.h"
#include "toast.h"

namespace client {

void InstallWidgets(Scope& scope) {
  scope.Get<Templates>().Add<Countdown, Dialog>();
  RegisterView<Toast>(scope, "Widgets/Toast");
}

}  // namespace client
