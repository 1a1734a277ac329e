#pragma once

#include "client.h"
#include "data/resources.h"
#include "engine/core/scope.h"
#include "util/shown_item.h"

namespace data {
struct PlayerProfileData;
}

namespace client {

class AnalService;
class ConfigsKeeper;
class ITutorialReward;
class IUIController;
class PlayerProfileService;
class ServerMethods;
class SocialSocketActions;
template <class Model>
class DataPipe;

/// Keeps the balances of the player's profile as the server has them, and shows what the player has got. A reward in a
/// window is there for the eye when the window closes. What the server says while the client is not connected is lost,
/// so the balances are asked for after each connection, and whenever something has not been told.
class PlayerResourcesWallet : public Service {
 public:
  void OnStart() override;

 private:
  struct Told {
    std::int64_t order = 0;  // of the change that was shown last
    std::optional<std::int64_t> value;
  };

  void OnChange(const data::ResourceUpdateMessage& message);
  bool Continues(const data::ResourceUpdateMessage& message);
  Task<> Process(data::ResourceUpdateMessage message);
  Task<> Present(data::ResourceUpdateMessage message);
  void Apply(const data::ResourceUpdateMessage& message, std::int64_t order);
  void Report(const data::ResourceUpdateMessage& message) const;
  Task<> Refresh();

  Inject<AnalService> _analService;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<DataPipe<data::PlayerProfileData>> _pipe;
  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Inject<ServerMethods> _serverMethods;
  Inject<SocialSocketActions> _social;
  InjectIfAny<ITutorialReward> _tutorialReward;
  std::int64_t _changes = 0;
  ShownItem _refresh;
  std::map<data::Currency, Told> _told;
};

}  // namespace client
