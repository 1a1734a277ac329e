#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct AppConfig;
struct FeaturesConfig;
struct LocalNotificationsConfig;
struct ProfileConfig;
}  // namespace data

namespace client {

class AuthorizedRestService;
class RestService;

/// Loads configuration from the server. All methods return std::nullopt if the request fails.
class ConfigsServerMethods : public Service {
 public:
  // Available before the player signs in.
  Task<std::optional<data::AppConfig>> GetAppConfig(CancellationToken token = {});
  Task<std::optional<data::ProfileConfig>> GetProfileConfig(CancellationToken token = {});

  Task<std::optional<data::FeaturesConfig>> GetFeaturesConfig(CancellationToken token = {});
  Task<std::optional<data::LocalNotificationsConfig>> GetLocalNotificationsConfig(CancellationToken token = {});

  /// `Game` is one of the types in data/games.h. `region` is a two-letter country code.
  template <class Game>
  Task<std::optional<typename Game::LobbyConfig>> GetLobbyConfig(std::string region, CancellationToken token = {});

 private:
  Inject<RestService> _rest;
  Inject<AuthorizedRestService> _authorizedRest;
};

}  // namespace client
