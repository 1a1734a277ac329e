/*
 * Gets the player's status from the server and from social socket messages and writes it to
 * PlayerProfileService. Init runs at sign-in and hooks up the triggers for a refresh: a new
 * season, a resync request and the app regaining focus. Refreshed and pushed statuses both end in
 * SetStatus.
 */
#include "player_profile_watcher.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/social_server_methods.h"
#include "player_profile_service.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/gameplay_events.h"

namespace client {

PlayerProfileWatcher::PlayerProfileWatcher()
    : _refresher([this] { return _server->GetPlayerProfileStatusId(); },
                 [this](const auto& response) { SetStatus(response.Item); }) {}

void PlayerProfileWatcher::OnStart() { _events->SignedIn.Add(this, &PlayerProfileWatcher::Init); }

void PlayerProfileWatcher::Init() {
  _socialSocketActions->ProfileStatusAdded.Add(
      this, [this](const data::ProfileStatusAddedMessage& message) { SetStatus(message.ProfileStatusId); });
  _refresher.RefreshAfterRandomDelayOn(
      _socialSocketActions->GrandTournamentSeasonRotated);  // the old status ends with the season
  _refresher.RefreshOn(_socialSocketActions->ResyncNeeded);
  _lifecycle->AppFocus.Add(this, &PlayerProfileWatcher::OnAppFocus);
}

void PlayerProfileWatcher::OnAppFocus(bool isFocused) {
  // Focus is checked first, so that losing it doesn't use up the limiter and block the refresh
  // when the player returns.
  if (isFocused && _updatePlayerProfileRateLimiter.TryCapturePerformAction()) {
    Start(_refresher.Refresh());
  }
}

void PlayerProfileWatcher::SetStatus(const std::string& statusId) {
  _playerProfileService->UpdatePlayerProfile([&](auto& profile) { profile.ProfileStatusId = statusId; });
}

}  // namespace client
