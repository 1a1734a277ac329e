#pragma once

#include "client.h"
#include "data/resources.h"
#include "engine/core/scope.h"
#include "util/atomic_bool.h"

namespace data {
struct PlayerProfileData;
}

namespace client {

class AnalService;
class ConfigsKeeper;
class PlayerProfileService;
class ServerMethods;
class SocialSocketActions;
template <class Model>
class DataPipe;

/// Keeps the balances of the player's profile as the server has them. What it says while the client is not connected is
/// lost, so they are asked for after each connection.
class PlayerResourcesWallet : public Service {
 public:
  void OnStart() override;

 private:
  void Process(const data::ResourceUpdateMessage& message);
  Task<> Refresh();

  Inject<AnalService> _analService;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<DataPipe<data::PlayerProfileData>> _pipe;
  Inject<PlayerProfileService> _profile;
  Inject<ServerMethods> _serverMethods;
  Inject<SocialSocketActions> _social;
  AtomicBool _isRefreshing;
};

}  // namespace client
