/*
 * Keeps one copy of the signed-in player's profile in memory and merges partial updates into it.
 * The constructor subscribes to the profile pipe for each type of data that carries profile
 * fields, and a handler changes only the fields that its data supplies. The handlers all go
 * through UpdatePlayerProfile, which applies the change and then raises ProfileUpdated, so
 * listeners see the finished result. Nothing compares the age of the data, so the last update to
 * arrive wins.
 */
#include "player_profile_service.h"

#include "data/leagues.h"
#include "data/tournaments.h"

namespace client {

using Profile = data::PlayerProfileData;

namespace {

// `place` counts from 1 and stays 0 for a leaderboard without members. `player` points into the
// leaderboard that was searched, so it must not be kept longer than that leaderboard.
struct LeaguePosition {
  int place = 0;
  const data::LeaderboardPlayer* player = nullptr;
};

/// Returns a player's place in the whole leaderboard, across all its subgroups. If the player is missing, returns the
/// last place and null.
LeaguePosition FindLeaguePosition(const data::Leaderboard& leaderboard, std::int64_t playerId) {
  // The count carries on from one subgroup to the next. With subgroups of 3 and 4 members, the
  // second member of the second subgroup gets place 5, and a missing player gets 7.
  int place = 0;
  for (const data::Subgroup& subgroup : leaderboard.Subgroups) {
    for (const data::LeaderboardPlayer& member : subgroup.Members) {
      ++place;
      if (member.PlayerId == playerId) {
        return {place, &member};
      }
    }
  }
  return {place, nullptr};
}

}  // namespace

// `Data` must be named in each call, because a lambda converts to a function pointer only when the
// parameter type is already known. For the same reason, the lambdas can't capture anything and
// reach the profile through their argument.
template <class Data>
void PlayerProfileService::UpdateOn(void (*change)(Profile& profile, const Data& data)) {
  _profileUpdates->RegisterCommand<Data>(this, [this, change](const Data& data) {
    // The inner lambda can hold references, because UpdatePlayerProfile runs it before returning.
    UpdatePlayerProfile([&](Profile& profile) { change(profile, data); });
  });
}

PlayerProfileService::PlayerProfileService() {
  UpdateOn<data::CurrentPlayer>([](Profile& profile, const data::CurrentPlayer& player) {
    profile.Id = player.Id;
    profile.Name = player.Name;
    profile.Avatar = player.Avatar;
    profile.HatId = player.HatId;
    profile.Wallet = {player.Chips, player.Tickets};
    profile.CompletedTutorialSteps = player.CompletedTutorialSteps;
    profile.DebugPanelEnabled = player.DebugPanelEnabled;
  });
  UpdateOn<data::AvatarUpdateResult>(
      [](Profile& profile, const data::AvatarUpdateResult& avatar) { profile.Avatar = avatar.AvatarBaseUrl; });
  UpdateOn<EquippedHat>([](Profile& profile, const EquippedHat& hat) { profile.HatId = hat.Id; });
  UpdateOn<data::PlayerLeagueAndPlace>([](Profile& profile, const data::PlayerLeagueAndPlace& league) {
    profile.LeagueData = {league.IsInParty, league.LeagueId, league.Place};
  });
  UpdateOn<data::LeaguePlayerSeasonStatistics>(
      [](Profile& profile, const data::LeaguePlayerSeasonStatistics& statistics) {
        profile.LeagueData = {statistics.IsInParty, statistics.LeagueId, statistics.Place};
      });
  UpdateOn<data::PlayerProfileNameData>(
      [](Profile& profile, const data::PlayerProfileNameData& name) { profile.Name = name.Name; });
  UpdateOn<PlayerProfileStatus>(
      [](Profile& profile, const PlayerProfileStatus& status) { profile.ProfileStatusId = status.StatusId; });
  UpdateOn<data::Trophy>([](Profile& profile, const data::Trophy& trophy) {
    profile.SelectedTrophy = {trophy.CityId, trophy.TrophyTier};
  });
  UpdateOn<data::PlayerPublic>([](Profile& profile, const data::PlayerPublic& player) {
    profile.Name = player.Name;
    profile.Avatar = player.AvatarUrl;
    profile.HatId = player.HatId;
    profile.ProfileStatusId = player.ProfileStatusId;
    profile.SelectedTrophy = {player.CityId, player.TrophyTier};
    // Builds on the current league data, because only the league's id is taken from `player`. A
    // new value made from the id alone would lose the party flag and the place.
    profile.LeagueData = profile.LeagueData.WithLeagueId(player.LeagueId);
  });
  _profileUpdates->RegisterCommand<data::PartyDataResponse>(this, &PlayerProfileService::UpdateLeagueData);
  _profileUpdates->RegisterCommand<data::PlayerProfileSchema>(this, &PlayerProfileService::UpdateFromSchema);
  _profileUpdates->RegisterCommand<std::vector<data::ResourceData>>(this, &PlayerProfileService::SetBalances);
}

// Raises the event once per call, even if `action` changed nothing. Related changes belong in one
// action, so that listeners don't see a half-updated profile.
void PlayerProfileService::UpdatePlayerProfile(const std::function<void(Profile& profile)>& action) {
  action(_profile);
  ProfileUpdated.Raise();
}

// Reads the same fields that the PlayerPublic handler writes, plus the id. The place in the league
// and the wallet are left out.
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

/// Updates the player's league and place. Also copies the player's name, avatar, hat and status from the leaderboard,
/// because they are newer there than in the profile.
void PlayerProfileService::UpdateLeagueData(const data::PartyDataResponse& party) {
  UpdatePlayerProfile([&](Profile& profile) {
    // Stays empty if the player is not in a party or there is no leaderboard. If there is a
    // leaderboard of 10 members without the player, the place is 10.
    std::optional<int> place;
    if (party.IsInParty && party.Leaderboard) {
      // Needs the profile's id, which only the CurrentPlayer handler sets among the handlers here,
      // so that data should arrive first.
      LeaguePosition position = FindLeaguePosition(*party.Leaderboard, profile.Id);
      place = position.place;
      if (position.player) {
        profile.Name = position.player->Name;
        profile.Avatar = position.player->AvatarUrl;
        profile.HatId = position.player->HatId;
        profile.ProfileStatusId = position.player->ProfileStatusId;
      }
    }
    profile.LeagueData = {party.IsInParty, party.LeagueId, place};
  });
}

void PlayerProfileService::UpdateFromSchema(const data::PlayerProfileSchema& schema) {
  using enum data::PlayerProfileScopes;
  // Guards each copy below, so that a field that was not requested keeps its value in the profile
  // instead of being overwritten by whatever the schema holds for it.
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
      // If the league was requested but is absent, the old league data is replaced with defaults,
      // not kept.
      data::PlayerLeagueAndPlace league = schema.LeagueData.value_or(data::PlayerLeagueAndPlace());
      profile.LeagueData = {league.IsInParty, league.LeagueId, league.Place};
    }
    // Unlike the league, statistics that were requested but are absent leave the previous ones in
    // place.
    if (has(Stats) && schema.Stats) {
      profile.GameStatistics = schema.Stats;
    }
    if (has(TournamentTrophy)) {
      profile.SelectedTrophy = {schema.CityId, schema.TrophyTier};
    }
  });
}

/// Replaces the balances in the player's wallet with the amounts in `resources`.
void PlayerProfileService::SetBalances(const std::vector<data::ResourceData>& resources) {
  UpdatePlayerProfile([&](Profile& profile) {
    // A currency that is not listed keeps its balance, and if one is listed twice, the later
    // amount wins. For example, a wallet with 200 chips and 3 tickets that receives 500 chips ends
    // up with 500 chips and 3 tickets.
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
