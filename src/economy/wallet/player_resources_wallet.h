#pragma once

#include "client.h"
#include "data/resources.h"
#include "engine/core/scope.h"
#include "util/refresher.h"

namespace data {
struct CurrentPlayer;
struct PlayerProfileData;
}  // namespace data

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

/// Keeps the balances in the player's profile up to date, and shows rewards. A reward shown in a popup is added to the
/// balance when the popup closes. Messages are lost while the client is disconnected, so the balances are reloaded
/// after each reconnect and whenever a message was missed.
class PlayerResourcesWallet : public Service {
 public:
  PlayerResourcesWallet();

  void OnStart() override;

 private:
  struct LastUpdate {
    std::int64_t number = 0;            // of the last update applied
    std::optional<std::int64_t> value;  // the server's latest balance, which may not be applied yet
  };

  void OnChange(const data::ResourceUpdateMessage& message);
  bool RecordBalances(const data::ResourceUpdateMessage& message);
  Task<> Process(data::ResourceUpdateMessage message);
  Task<> ShowReward(data::ResourceUpdateMessage message);
  void Apply(const data::ResourceUpdateMessage& message, std::int64_t updateNumber);
  void LogAnalytics(const data::ResourceUpdateMessage& message) const;
  void ProcessMissedUpdate(const data::CurrentPlayer& player);

  Inject<AnalService> _analytics;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Inject<ServerMethods> _serverMethods;
  Inject<SocialSocketActions> _social;
  InjectOptional<ITutorialReward> _tutorialReward;
  std::int64_t _lastUpdateNumber = 0;
  std::map<data::Currency, LastUpdate> _lastUpdates;
  Refresher _refresher;
};

}  // namespace client
