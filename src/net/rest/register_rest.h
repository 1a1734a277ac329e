#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the API methods and the services that they use. AppRuntimeConfig, Fingerprint, IPlayerStorageService,
/// IApplicationServices, IUIController, ICaptcha, IConnectionNotice and ILogPriorities must be registered separately.
void RegisterRestCore(Scope& scope);

}  // namespace client
