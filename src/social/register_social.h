#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "runtime/app_runtime_config.h"

namespace client {

void RegisterSocialViews(Scope& scope);
void RegisterSocialServices(Scope& scope, Game game);

}  // namespace client
