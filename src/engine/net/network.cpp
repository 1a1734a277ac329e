/*
 * Passes both network services, each a singleton, the same self-signed server setting.
 */
#include "network.h"

#include "hub_socket.h"

namespace net {

void RegisterNetwork(core::Scope& scope, const HttpSettings& settings) {
  scope.Singleton<HttpThread>(settings).As<HttpClient>();
  scope.Singleton<HubThread>(settings.selfSignedServer).As<HubConnector>();
}

}  // namespace net
