#pragma once

#include "data/client_outdated_info_response.h"

namespace client {

class IUIController;

/// Tells that there is a newer version. One that is only offered can be closed, after a moment.
void ShowClientOutdatedDialog(IUIController& uiController, const data::ClientOutdatedInfoResponse& info,
                              std::optional<std::int64_t> playerId = {});

}  // namespace client
