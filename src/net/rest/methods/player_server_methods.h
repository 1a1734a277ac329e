#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct PlayerClientSettingsResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Stores the player's name and settings on the server.
class PlayerServerMethods : public Service {
 public:
  using Settings = std::optional<std::map<std::string, data::PlayerClientSettingsResponse>>;  // by key

  Task<RequestResult> ChangeNameAsync(std::string inputName);
  Task<RequestResultOf<Settings>> GetClientSettingsBatch(std::vector<std::string> keys, CancellationToken token = {});
  /// `settings` is JSON.
  Task<RequestResult> UpdateClientSettings(std::string key, std::string settings);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
