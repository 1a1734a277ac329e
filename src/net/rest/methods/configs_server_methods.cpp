/*
 * Loads configs through one of two services: RestService for those needed before sign-in, and
 * AuthorizedRestService for the rest. Each request asks for an optional item, and AwaitItem
 * reduces the result to that item, so callers don't learn why a config is absent.
 */
#include "configs_server_methods.h"

#include "data/configs.h"
#include "data/games.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/rest_service.h"
#include "net/rest/url.h"

namespace client {

namespace {

// Drops the error and keeps only the item, which is expected to be empty after a failed request.
// The task is a parameter by value, so the coroutine owns it while it waits.
template <class T>
Task<std::optional<T>> AwaitItem(Task<RequestResultOf<std::optional<T>>> task) {
  auto result = co_await std::move(task);
  co_return std::move(result.Item);
}

}  // namespace

Task<std::optional<data::AppConfig>> ConfigsServerMethods::GetAppConfig(CancellationToken token) {
  return AwaitItem(_rest->Get<std::optional<data::AppConfig>>("/clientConfigs/app", token));
}

Task<std::optional<data::ProfileConfig>> ConfigsServerMethods::GetProfileConfig(CancellationToken token) {
  return AwaitItem(_rest->Get<std::optional<data::ProfileConfig>>("/clientConfigs/profile", token));
}

Task<std::optional<data::FeaturesConfig>> ConfigsServerMethods::GetFeaturesConfig(CancellationToken token) {
  return AwaitItem(_authorizedRest->Get<std::optional<data::FeaturesConfig>>("/clientConfigs/features", token));
}

Task<std::optional<data::LocalNotificationsConfig>> ConfigsServerMethods::GetLocalNotificationsConfig(
    CancellationToken token) {
  return AwaitItem(
      _authorizedRest->Get<std::optional<data::LocalNotificationsConfig>>("/clientConfigs/localNotifications", token));
}

// The game's `Route` comes first in the path. For a route "abc", the path is
// "/abc/clientConfigs/lobby", and the region is added as a parameter.
template <class Game>
Task<std::optional<typename Game::LobbyConfig>> ConfigsServerMethods::GetLobbyConfig(std::string region,
                                                                                     CancellationToken token) {
  Path path = Path(std::string("/") + Game::Route + "/clientConfigs/lobby").With("region", region);
  return AwaitItem(_authorizedRest->Get<std::optional<typename Game::LobbyConfig>>(path, token));
}

// The template is defined in a .cpp file, so each game needs an explicit instantiation here.
// Without one, calls from other files compile but fail to link.
template Task<std::optional<data::QuarnLobbyConfig>> ConfigsServerMethods::GetLobbyConfig<data::QuarnGame>(
    std::string, CancellationToken);
template Task<std::optional<data::DominoLobbyConfig>> ConfigsServerMethods::GetLobbyConfig<data::DominoGame>(
    std::string, CancellationToken);

}  // namespace client
