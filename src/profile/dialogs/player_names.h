#pragma once

#include "client.h"
#include "data/configs.h"
#include "engine/core/scope.h"
#include "util/data_pipe.h"
#include "util/request_result.h"

namespace data {
struct PlayerProfileData;
}  // namespace data

namespace re2 {
class RE2;
}  // namespace re2

namespace client {

class ConfigsKeeper;
class GameplayEvents;
class PlayerServerMethods;

/// Knows which names players may have, and gives the player another one.
class PlayerNames : public Service {
 public:
  void OnStart() override;

  /// The key of what is wrong with a name, by the first rule of the server that it breaks. Empty if it is a good one.
  std::string FindFault(const std::string& name);

  /// The profile has the new name as soon as the server has accepted it.
  Task<RequestResult> Change(std::string name);

 private:
  struct Rule {
    std::shared_ptr<re2::RE2> expression;
    bool isNegated;
    std::string errorKey;
  };

  static std::vector<Rule> Compile(const data::ProfileConfig& config);

  Inject<GameplayEvents> _events;
  Inject<ConfigsKeeper> _configs;
  Inject<PlayerServerMethods> _player;
  Inject<DataPipe<data::PlayerProfileData>> _pipe;
  std::optional<std::vector<Rule>> _rules;
};

}  // namespace client
