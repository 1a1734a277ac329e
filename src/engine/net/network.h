#pragma once

#include "http.h"

namespace net {

/// Registers an HttpClient and a HubConnector that use the network.
void RegisterNetwork(core::Scope& scope, const HttpSettings& settings);

}  // namespace net
