#include "player_profile_watcher.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/social_server_methods.h"
#include "player_profile_service.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/gameplay_events.h"

namespace client {

void PlayerProfileWatcher::OnStart() { _events->SignedIn.Add(this, &PlayerProfileWatcher::Init); }

void PlayerProfileWatcher::Init() {
  _socialSocketActions->ProfileStatusAdded.Add(
      this, [this](const data::ProfileStatusAddedMessage& message) { SetStatus(message.ProfileStatusId); });
  _socialSocketActions->GrandTournamentSeasonRotated.Add(this, &PlayerProfileWatcher::Refresh);  // the old status ends
  _socialSocketActions->ResyncNeeded.Add(this, &PlayerProfileWatcher::Refresh);
  _lifecycle->AppFocus.Add(this, &PlayerProfileWatcher::OnAppFocus);
}

void PlayerProfileWatcher::OnAppFocus(bool isFocused) {
  if (isFocused && _updatePlayerProfileRateLimiter.TryCapturePerformAction()) {
    Start(Refresh());
  }
}

Task<> PlayerProfileWatcher::Refresh() {
  auto status = co_await _server->GetPlayerProfileStatusId();
  if (status.Success) {
    SetStatus(status.Item);
  }
}

void PlayerProfileWatcher::SetStatus(const std::string& statusId) {
  _playerProfileService->UpdatePlayerProfile([&](auto& profile) { profile.ProfileStatusId = statusId; });
}

}  // namespace client
