/*
 * Logs out and reports success at once, without awaiting anything.
 */
#include "logout_dialog.h"

#include "runtime/iapplication_services.h"

namespace client {

Task<bool> LogoutDialog::DoAction() {
  _applicationServices->Logout();
  co_return true;
}

}  // namespace client
