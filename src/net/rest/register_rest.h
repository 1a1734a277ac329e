#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// What calls of the API stand on: AppRuntimeConfig, Fingerprint, IPlayerStorageService, IApplicationServices,
/// IUIController, ICaptcha, IConnectionNotice and ILogPriorities have to be there, too.
void RegisterRest(Scope& scope);

/// The calls themselves.
void RegisterServerMethods(Scope& scope);

}  // namespace client
