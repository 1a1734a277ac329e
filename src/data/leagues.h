#pragma once

#include <map>

#include "resources.h"

namespace data {

/// A player's move between leagues at the end of the season.
enum class LeagueAction { Rise = 0, Stay = 1, Fall = 2 };

template <class T>
struct SeasonDataResponse {
  bool IsSeasonActive = false;
  std::optional<T> Data;

  JSON(IsSeasonActive, Data)
};

struct LeaderboardPlayer {
  std::int64_t PlayerId = 0;
  std::string Name;
  std::string AvatarUrl;
  std::int64_t Score = 0;
  std::string HatId;
  std::string CityId;  // of the displayed trophy
  std::optional<int> TrophyTier;
  std::string ProfileStatusId;

  JSON(PlayerId, Name, AvatarUrl, Score, HatId, CityId, TrophyTier, ProfileStatusId)
};

/// Part of a party, the group of players who compete with each other during a season. The members of a subgroup get the
/// same rewards, and are promoted or relegated together.
struct Subgroup {
  std::vector<LeaderboardPlayer> Members;  // ordered by place
  LeagueAction Action = LeagueAction::Rise;
  std::vector<ResourceData> Rewards;

  JSON(Members, As<ByName>(Action), Rewards)
};

/// The leaderboard of a party, the group of players who compete with each other during a season. Places are numbered
/// from 1 across all subgroups.
struct Leaderboard {
  std::vector<Subgroup> Subgroups;

  JSON(Subgroups)
};

/// Rewards for the places from RangeStart to RangeEnd, inclusive.
struct SubgroupClientConfig {
  std::vector<ResourceData> Rewards;
  int RangeStart = 0;
  int RangeEnd = 0;

  JSON(Rewards, RangeStart, RangeEnd)
};

struct LeagueClientConfig {
  std::string Id;
  std::vector<SubgroupClientConfig> Subgroups;

  JSON(Id, Subgroups)
};

/// The state of the local player's party, the group of players who compete with each other during a season.
struct PartyDataResponse {
  std::string LeagueId;
  bool IsInParty = false;
  std::optional<data::Leaderboard> Leaderboard;
  bool BreakthroughEnabled = false;
  std::optional<std::int64_t> BreakthroughScore;  // at this score, the player is promoted immediately
  std::vector<ResourceData> BreakthroughRewards;
  std::vector<LeagueClientConfig> LeaguesConfig;

  JSON(LeagueId, IsInParty, Leaderboard, BreakthroughEnabled, BreakthroughScore, BreakthroughRewards, LeaguesConfig)
};

struct LeaguePlayerSeasonStatistics {
  bool IsInParty = false;
  std::string LeagueId;
  std::optional<int> Place;
  std::optional<std::int64_t> Score;
  std::map<LeagueAction, int> SubgroupPlayersCount;
  json::Date FinishDate;

  JSON(IsInParty, LeagueId, Place, Score, SubgroupPlayersCount, FinishDate)
};

/// The payload of a Mail that informs the player about a new league or a reward.
struct LeagueSeasonReward {
  std::string NewLeague;
  std::string OldLeague;
  LeagueAction Action = LeagueAction::Rise;
  std::vector<ResourceData> Rewards;
  bool MaximizeSelectedBet = false;  // then select the highest bet that the player can afford

  JSON(NewLeague, OldLeague, As<ByName>(Action), Rewards, MaximizeSelectedBet)
};

/// Sent when the player earns league points.
struct NewLeagueScoreMessage {
  std::int64_t NewScore = 0;
  std::int64_t ScoreDelta = 0;
  int OldPlace = 0;
  int NewPlace = 0;
  std::optional<int> Multiplier;
  std::string NewLeague;
  std::string OldLeague;

  JSON(NewScore, ScoreDelta, OldPlace, NewPlace, Multiplier, NewLeague, OldLeague)
};

/// Sent when the local player is promoted to a higher league before the season ends.
struct BreakthroughMessage {
  std::int64_t OldScore = 0;
  std::int64_t ScoreDelta = 0;
  int OldPlace = 0;
  std::string NewLeague;
  std::string OldLeague;
  std::vector<ResourceData> Rewards;
  std::optional<int> Multiplier;

  JSON(OldScore, ScoreDelta, OldPlace, NewLeague, OldLeague, Rewards, Multiplier)

  /// The new place is 1, because nobody else in the party has as many points as a player who is promoted early.
  NewLeagueScoreMessage ToNewLeagueScore() const {
    return {.NewScore = OldScore + ScoreDelta,
            .ScoreDelta = ScoreDelta,
            .OldPlace = OldPlace,
            .NewPlace = 1,
            .Multiplier = Multiplier,
            .NewLeague = NewLeague,
            .OldLeague = OldLeague};
  }
};

/// Sent when another player at the table is promoted to a higher league.
struct OpponentBreakthroughMessage {
  std::int64_t PlayerId = 0;
  std::string OldLeague;
  std::string NewLeague;

  JSON(PlayerId, OldLeague, NewLeague)
};

}  // namespace data
