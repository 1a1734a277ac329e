#include "player_profile_service.h"

#include "data/leagues.h"
#include "data/tournaments.h"

namespace client {

using Profile = data::PlayerProfileData;

template <class Data>
void PlayerProfileService::On(void (*change)(Profile& profile, const Data& data)) {
  _profilePipe->RegisterCommand<Data>(this, [this, change](const Data& data) {
    UpdatePlayerProfile([&](Profile& profile) { change(profile, data); });
  });
}

PlayerProfileService::PlayerProfileService() {
  On<data::CurrentPlayer>([](Profile& profile, const data::CurrentPlayer& player) {
    profile.Id = player.Id;
    profile.Name = player.Name;
    profile.Avatar = player.Avatar;
    profile.HatId = player.HatId;
    profile.Wallet = {player.Chips, player.Tickets};
    profile.CompletedTutorialSteps = player.CompletedTutorialSteps;
    profile.DebugPanelEnabled = player.DebugPanelEnabled;
  });
  On<data::AvatarUpdateResult>(
      [](Profile& profile, const data::AvatarUpdateResult& avatar) { profile.Avatar = avatar.AvatarBaseUrl; });
  On<EquippedHat>([](Profile& profile, const EquippedHat& hat) { profile.HatId = hat.Id; });
  On<data::PlayerLeagueAndPlace>([](Profile& profile, const data::PlayerLeagueAndPlace& league) {
    profile.LeagueData = {league.IsInParty, league.LeagueId, league.Place};
  });
  On<data::LeaguePlayerSeasonStatistics>([](Profile& profile, const data::LeaguePlayerSeasonStatistics& statistics) {
    profile.LeagueData = {statistics.IsInParty, statistics.LeagueId, statistics.Place};
  });
  On<data::PlayerProfileNameData>(
      [](Profile& profile, const data::PlayerProfileNameData& name) { profile.Name = name.Name; });
  On<PlayerProfileStatus>(
      [](Profile& profile, const PlayerProfileStatus& status) { profile.ProfileStatusId = status.StatusId; });
  On<data::Trophy>([](Profile& profile, const data::Trophy& trophy) {
    profile.SelectedTrophy = {trophy.CityId, trophy.TrophyTier};
  });
  On<data::PlayerPublic>([](Profile& profile, const data::PlayerPublic& player) {
    profile.Name = player.Name;
    profile.Avatar = player.AvatarUrl;
    profile.HatId = player.HatId;
    profile.ProfileStatusId = player.ProfileStatusId;
    profile.SelectedTrophy = {player.CityId, player.TrophyTier};
    profile.LeagueData = profile.LeagueData.WithLeagueId(player.LeagueId);
  });
  _profilePipe->RegisterCommand<data::PartyDataResponse>(this, &PlayerProfileService::AcceptLeagueParty);
  _profilePipe->RegisterCommand<data::PlayerProfileSchema>(this, &PlayerProfileService::AcceptSchema);
  _profilePipe->RegisterCommand<std::vector<data::ResourceData>>(this, &PlayerProfileService::AcceptResources);
}

void PlayerProfileService::UpdatePlayerProfile(const std::function<void(Profile& profile)>& action) {
  action(_profile);
  ProfileUpdated.Raise();
}

data::PlayerPublic PlayerProfileService::GetPlayerPublic() const {
  return {.Id = _profile.Id,
          .Name = _profile.Name,
          .AvatarUrl = _profile.Avatar,
          .HatId = _profile.HatId,
          .LeagueId = _profile.LeagueData.LeagueId,
          .CityId = _profile.SelectedTrophy.CityId,
          .TrophyTier = _profile.SelectedTrophy.TrophyTier,
          .ProfileStatusId = _profile.ProfileStatusId};
}

/// Updates the player's place, counted across all subgroups. Also updates the profile from the player's leaderboard
/// row, which is newer.
void PlayerProfileService::AcceptLeagueParty(const data::PartyDataResponse& party) {
  UpdatePlayerProfile([&](Profile& profile) {
    std::optional<int> place;
    const data::LeaderboardPlayer* row = nullptr;
    if (party.IsInParty && party.Leaderboard) {
      place = 0;
      for (const data::Subgroup& subgroup : party.Leaderboard->Subgroups) {
        for (const data::LeaderboardPlayer& member : subgroup.Members) {
          place = row ? *place : *place + 1;
          row = row || member.PlayerId != profile.Id ? row : &member;
        }
      }
    }
    if (row) {
      profile.Name = row->Name;
      profile.Avatar = row->AvatarUrl;
      profile.HatId = row->HatId;
      profile.ProfileStatusId = row->ProfileStatusId;
    }
    profile.LeagueData = {party.IsInParty, party.LeagueId, place};
  });
}

void PlayerProfileService::AcceptSchema(const data::PlayerProfileSchema& schema) {
  using enum data::PlayerProfileScopes;
  auto has = [&](data::PlayerProfileScopes scope) { return schema.RequestedScopes.Includes(scope); };
  UpdatePlayerProfile([&](Profile& profile) {
    if (has(Name)) {
      profile.Name = schema.Name;
    }
    if (has(MainAvatarUrl)) {
      profile.Avatar = schema.AvatarUrl;
    }
    if (has(HatId)) {
      profile.HatId = schema.HatId;
    }
    if (has(ProfileStatus)) {
      profile.ProfileStatusId = schema.ProfileStatusId;
    }
    if (has(LeagueData)) {
      data::PlayerLeagueAndPlace league = schema.LeagueData.value_or(data::PlayerLeagueAndPlace());
      profile.LeagueData = {league.IsInParty, league.LeagueId, league.Place};
    }
    if (has(Stats) && schema.Stats) {
      profile.GameStatistics = schema.Stats;
    }
    if (has(TournamentTrophy)) {
      profile.SelectedTrophy = {schema.CityId, schema.TrophyTier};
    }
  });
}

/// The amounts in `resources` are new balances, not changes.
void PlayerProfileService::AcceptResources(const std::vector<data::ResourceData>& resources) {
  UpdatePlayerProfile([&](Profile& profile) {
    for (const data::ResourceData& resource : resources) {
      if (resource.Currency == data::Currency::Chips) {
        profile.Wallet.Chips = resource.Amount;
      } else if (resource.Currency == data::Currency::Tickets) {
        profile.Wallet.Tickets = resource.Amount;
      }
    }
  });
}

}  // namespace client
