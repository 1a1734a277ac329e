#pragma once

#include "player.h"
#include "resources.h"

namespace data {

/// The local player's place on the leaderboard of the grand tournament, and the reward for it.
struct GrandTournamentResponse {
  std::int64_t EndDate = 0;     // in seconds
  std::string ProfileStatusId;  // reward of the current group
  std::string GroupId;
  std::optional<int> Place;
  std::vector<std::string> AvailableProfileStatusIds;

  JSON(EndDate, ProfileStatusId, GroupId, Place, AvailableProfileStatusIds)
};

/// A range of places with the same rewards.
struct GrandTournamentLeaderboardGroupResponse {
  std::string GroupId;
  std::string ProfileStatusIdReward;
  std::optional<int> PlayerPercent;
  std::optional<int> GroupSize;
  std::optional<int> FirstPlace;
  std::optional<int> LastPlace;
  std::vector<ResourceData> Rewards;
  std::optional<int> VipStatusRewardDurationDays;

  JSON(GroupId, ProfileStatusIdReward, PlayerPercent, GroupSize, FirstPlace, LastPlace, Rewards,
       VipStatusRewardDurationDays)
};

struct GrandTournamentLeaderboardPlayerResponse {
  int Place = 0;
  std::int64_t Points = 0;
  std::string GroupId;
  data::PlayerPublic PlayerPublic;

  JSON(Place, Points, GroupId, PlayerPublic)
};

struct GrandTournamentLeaderboardResponse {
  std::vector<GrandTournamentLeaderboardGroupResponse> Groups;
  int PlayersCount = 0;
  std::int64_t EndDateTimestamp = 0;  // in seconds
  std::int64_t ProfileStatusRewardDurationSeconds = 0;
  std::string SelectedGroupId;
  std::vector<GrandTournamentLeaderboardPlayerResponse> SelectedGroup;
  std::optional<GrandTournamentLeaderboardPlayerResponse> Player;

  JSON(Groups, PlayersCount, Named("endDate", EndDateTimestamp), ProfileStatusRewardDurationSeconds, SelectedGroupId,
       SelectedGroup, Player)
};

/// The payload of the Mail that informs the player about a reward from the grand tournament.
struct GrandTournamentReward {
  int Place = 0;
  std::string GroupId;
  std::vector<ResourceData> Rewards;
  std::string ProfileStatusIdReward;
  std::optional<int> VipStatusRewardDurationDays;

  JSON(Place, GroupId, Rewards, ProfileStatusIdReward, VipStatusRewardDurationDays)
};

struct GrandTournamentPlace {
  int Place = 0;
  std::string GroupId;

  JSON(Place, GroupId)
};

/// Sent when the player gains or loses points in the grand tournament.
struct GrandTournamentPointsUpdatedMessage {
  std::int64_t OldPoints = 0;
  std::int64_t NewPoints = 0;
  std::int64_t OldPlace = 0;
  std::int64_t NewPlace = 0;
  std::string OldGroupId;
  std::string NewGroupId;

  JSON(OldPoints, NewPoints, OldPlace, NewPlace, OldGroupId, NewGroupId)
};

}  // namespace data
