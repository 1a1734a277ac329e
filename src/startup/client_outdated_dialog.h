#pragma once

#include "data/client_outdated_info_response.h"
#include "ui/framework/configurable_dialog.h"

namespace client {

/// Tells the player to update the client. If the update is optional, the player can close the dialog after a few
/// seconds. If it is required, all other screens close.
class ClientOutdatedDialog : public ConfigurableDialog {
 public:
  /// Does nothing if the dialog is already open, unless the update has changed from optional to required or back.
  static void Show(IUIController& uiController, const data::ClientOutdatedInfoResponse& info,
                   std::optional<std::int64_t> playerId = {},
                   ColoredButtonColor buttonColor = ColoredButtonColor::Green);

 private:
  std::optional<data::UpdateClientStatus> _shownStatus;
};

}  // namespace client
