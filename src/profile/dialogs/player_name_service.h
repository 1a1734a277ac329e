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

/// Validates and changes the player's name.
class PlayerNameService : public Service {
 public:
  void OnStart() override;

  /// Returns the error key of the first server rule that the name violates, or an empty string if the name is valid.
  std::string FindErrorKey(const std::string& name);

  /// Sends the new name to the server. If the server accepts it, also updates the local profile.
  Task<RequestResult> Change(std::string name);

 private:
  struct Rule {
    std::shared_ptr<re2::RE2> expression;
    bool isNegated;  // names must not match the expression
    std::string errorKey;
  };

  static std::vector<Rule> Compile(const data::ProfileConfig& config);

  Inject<GameplayEvents> _events;
  Inject<ConfigsKeeper> _configs;
  Inject<PlayerServerMethods> _server;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  std::optional<std::vector<Rule>> _rules;
};

}  // namespace client
