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

/// What the server sets for all clients. There is none where a call has failed.
class ConfigsServerMethods : public Service {
 public:
  // Before anybody has signed in.
  Task<std::optional<data::AppConfig>> GetAppConfig(CancellationToken token = {});
  Task<std::optional<data::ProfileConfig>> GetProfileConfig(CancellationToken token = {});

  Task<std::optional<data::FeaturesConfig>> GetFeaturesConfig(CancellationToken token = {});
  Task<std::optional<data::LocalNotificationsConfig>> GetLocalNotificationsConfig(CancellationToken token = {});

  /// `Game` is one of data/games.h, `region` a country's code of two letters.
  template <class Game>
  Task<std::optional<typename Game::LobbyConfig>> GetLobbyConfig(std::string region, CancellationToken token = {});

 private:
  Inject<RestService> _rest;
  Inject<AuthorizedRestService> _authorizedRest;
};

}  // namespace client
