#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// The calls of the API, and what they stand on. AppRuntimeConfig, Fingerprint, IPlayerStorageService,
/// IApplicationServices, IUIController, ICaptcha, IConnectionNotice and ILogPriorities have to be there, too.
void RegisterRestCore(Scope& scope);

}  // namespace client
