#pragma once

#include "data/client_outdated_info_response.h"
#include "ui/framework/configurable_dialog.h"

namespace client {

/// Announces a new version. If the update is optional, the player can close the dialog after a few seconds. Otherwise
/// all other screens close.
class ClientOutdatedDialog : public ConfigurableDialog {
 public:
  /// Does nothing if the dialog is already open, unless the status of the update has changed.
  static void Show(IUIController& uiController, const data::ClientOutdatedInfoResponse& info,
                   std::optional<std::int64_t> playerId = {},
                   ColoredButtonColor buttonColor = ColoredButtonColor::Green);

 private:
  std::optional<data::UpdateClientStatus> _shownStatus;
};

}  // namespace client
