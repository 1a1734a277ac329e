#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct PlayerClientSettingsResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Keeps the name and the settings of the player on the server.
class PlayerServerMethods : public Service {
 public:
  using Settings = std::optional<std::map<std::string, data::PlayerClientSettingsResponse>>;  // by their keys

  Task<RequestResult> ChangeNameAsync(std::string inputName);
  Task<RequestResultOf<Settings>> GetClientSettingsBatch(std::vector<std::string> keys, CancellationToken token = {});
  /// `settings` is JSON.
  Task<RequestResult> UpdateClientSettings(std::string key, std::string settings);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
