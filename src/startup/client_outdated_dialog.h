#pragma once

#include "data/client_outdated_info_response.h"
#include "ui/framework/configurable_dialog.h"

namespace client {

/// Tells that there is a newer version. One that is only offered can be closed, after a moment; another one leaves
/// nothing else open.
class ClientOutdatedDialog : public ConfigurableDialog {
 public:
  /// The one that is open stays as it is, unless the player now has to take what was offered.
  static void Show(IUIController& uiController, const data::ClientOutdatedInfoResponse& info,
                   std::optional<std::int64_t> playerId = {});

 private:
  std::optional<data::UpdateClientStatus> _shown;
};

}  // namespace client
