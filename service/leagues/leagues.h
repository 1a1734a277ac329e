#pragma once

#include "data/player_profile.h"
#include "league_rules.h"
#include "service/accounts.h"

namespace service {

class Hub;
class Mailbox;
struct ServiceSettings;

struct Season {
  int number = 0;
  std::int64_t startTime = 0;  // in seconds
  std::int64_t endTime = 0;

  /// Returns the progress of the season at `time`, from 0 to 1.
  double ProgressAt(std::int64_t time) const;
};

/// The leagues and their seasons. After their first game of a season, players join a party: a group of players in the
/// same league who compete with each other. Most of them are bots, whose points grow over time. At the end of the
/// season, the top players are promoted, the bottom ones are relegated, and all get a message with their rewards.
class Leagues {
 public:
  struct Dependencies {
    Database& database;
    Accounts& accounts;
    Mailbox& mailbox;
    Hub& social;
    const ServiceSettings& settings;
  };

  explicit Leagues(const Dependencies& dependencies);

  const std::optional<Season>& CurrentSeason() const { return _season; }

  /// Called when a season ends, while it is still the current one, and in the same transaction.
  std::function<void()> OnSeasonEnd;

  /// Ends the season when it is due, and starts the next one.
  void Tick();

  /// Adds points to a player's score. The first call in a season also adds the player to a party, even if `points` is
  /// 0. Tests can pass a `multiplier` to replace that of the player's boost.
  void AddPoints(std::int64_t player, std::int64_t points, std::optional<int> multiplier = {});

  /// Extends the player's boost, during which points are multiplied.
  void ExtendBoost(std::int64_t player, std::int64_t seconds);
  std::int64_t GetBoostEnd(std::int64_t player) const;

  /// Returns the current factor for the player's points, which is 1 without a boost.
  int GetPointsMultiplier(std::int64_t player) const;

  bool IsCompeting(std::int64_t player) const { return _season && FindParty(*_season, player); }

  /// Called when a player is promoted during a season, to notify the others at the table.
  std::function<void(const data::OpponentBreakthroughMessage& message)> OnPromotion;

  const League& LeagueOf(std::int64_t player) const;

  data::SeasonDataResponse<data::LeaguePlayerSeasonStatistics> GetStatistics(std::int64_t player) const;
  data::SeasonDataResponse<data::PartyDataResponse> GetParty(std::int64_t player) const;

  /// Returns the league and place shown in the player's profile.
  data::PlayerLeagueAndPlace GetPlace(std::int64_t player) const;

 private:
  struct Party {
    int id = 0;
    const League& league;
  };
  struct Member {
    std::int64_t player = 0;
    std::int64_t points = 0;
    std::size_t tiebreaker = 0;  // of members with equal points, the one with the lowest value comes first
  };
  using Members = std::vector<Member>;  // sorted by place

  bool IsSeasonSwitchDue(std::int64_t now) const;
  void SwitchSeason(std::int64_t now);
  std::int64_t GetNextStartTime(std::int64_t now) const;
  Season BeginSeason(std::int64_t startTime, const std::optional<Season>& previousSeason);
  void EndSeason(const Season& season);
  void EndSeasonFor(std::int64_t player, const std::string& league, const Zone& zone);
  void SetLeague(std::int64_t player, const std::string& league);

  std::optional<Party> FindParty(const Season& season, std::int64_t player) const;
  Party FindOrAssignParty(const Season& season, std::int64_t player);
  void AssignParty(const Season& season, std::int64_t player, const League& league);
  std::vector<std::int64_t> GetShuffledBots(const Party& party) const;
  Members GetMembers(const Season& season, const Party& party, std::int64_t time) const;
  static void Sort(Members& members);
  static int PlaceOf(const Members& members, std::int64_t player);
  int FindPlaceAmongBots(const Season& season, std::int64_t bot) const;

  void Promote(std::int64_t player, const data::NewLeagueScoreMessage& score, const League& oldLeague);

  static std::vector<data::LeagueClientConfig> GetLeagueConfigs();
  data::Leaderboard GetLeaderboard(const Season& season, const Party& party) const;

  Database& _database;
  Accounts& _accounts;
  Mailbox& _mailbox;
  Hub& _social;
  const ServiceSettings& _settings;
  std::optional<Season> _season;  // the current one; empty while the leagues are disabled
};

}  // namespace service
