/*
 * Fills two containers with statistics, one per player. The opponent's come from the profile that
 * the caller passes to SetValue. The local player's come from PlayerProfileService, both at
 * construction and after each ProfileUpdated. Opening the block also requests them from the server
 * and passes the answer to _profileUpdates.
 */
#include "profile_comparison_block.h"

#include "net/rest/methods/social_server_methods.h"
#include "services/player/player_profile_service.h"

namespace client {

ProfileComparisonBlock::ProfileComparisonBlock() {
  _playerProfileService->ProfileUpdated.Add(this, &ProfileComparisonBlock::UpdateSelfStatistics);
  UpdateSelfStatistics();
}

void ProfileComparisonBlock::SetValue(const data::PlayerPublic& opponent, const data::PlayerProfileSchema& profile) {
  // A profile without league data or statistics is shown with default values, so nothing remains
  // from an earlier opponent.
  data::PlayerLeagueAndPlace league = profile.LeagueData.value_or(data::PlayerLeagueAndPlace());
  _opponentContainer->SetValue(opponent, profile.Stats.value_or(data::PlayerStats()), league.LeagueId,
                               league.PlaceIfRanked());
}

void ProfileComparisonBlock::Toggle() {
  ToggleFloatingMenu();
  // IsOpen is asked after toggling, so it tells the new state, and closing the block loads
  // nothing.
  if (IsOpen()) {
    Start(TryLoadSelfProfile());
  }
}

void ProfileComparisonBlock::UpdateSelfStatistics() {
  const data::PlayerProfileData& self = _playerProfileService->PlayerProfile();
  // Without statistics, the container keeps what it shows.
  if (self.GameStatistics) {
    _selfContainer->SetValue(_playerProfileService->GetPlayerPublic(), *self.GameStatistics, self.LeagueData.LeagueId,
                             self.LeagueData.Place);
  }
}

/// Loads the local player's current statistics. Shows cached ones in the meantime, if there are any.
Task<> ProfileComparisonBlock::TryLoadSelfProfile() {
  AtomicBool::Guard guard(_isLoading);
  if (!guard) {
    co_return;
  }
  bool hasCachedStatistics = _playerProfileService->PlayerProfile().GameStatistics.has_value();
  SetLoading(!hasCachedStatistics);
  if (auto profile = co_await _social->GetSelfProfile(Lifetime())) {
    _profileUpdates->AcceptData(*profile);
  }
  // This also runs after a failed request, so the loader can't stay in place of the content.
  SetLoading(false);
}

void ProfileComparisonBlock::SetLoading(bool isLoading) {
  _loader->SetActive(isLoading);
  _content->SetActive(!isLoading);
}

}  // namespace client
