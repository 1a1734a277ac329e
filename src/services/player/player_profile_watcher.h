/*
 * Declares the service that turns social events and changes of app focus into updates of the
 * profile's status.
 */
#pragma once

#include "client.h"
#include "data/resources.h"
#include "engine/core/scope.h"
#include "util/rate_limiter.h"
#include "util/refresher.h"

namespace client {

class ComponentLifecycleService;
class GameplayEvents;
class PlayerProfileService;
class SocialServerMethods;
class SocialSocketActions;

/// Keeps the profile status of the signed-in player up to date.
class PlayerProfileWatcher : public Service {
 public:
  PlayerProfileWatcher();

  void OnStart() override;

 private:
  void Init();
  void OnAppFocus(bool isFocused);
  void SetStatus(const std::string& statusId);

  Inject<GameplayEvents> _events;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<SocialServerMethods> _server;
  // Limits only the refreshes on focus; those caused by socket events don't pass through it.
  RateLimiter _updatePlayerProfileRateLimiter{30};
  // Its callbacks use the services above, so it is declared after them and destroyed before them.
  Refresher _refresher;
};

}  // namespace client
