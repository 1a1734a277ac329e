#pragma once

#include "grand_tournament_rules.h"
#include "service/accounts.h"

namespace service {

struct Service;

/// The leaderboard of all players who have completed a series of games in a city. Its seasons are the same as those of
/// the leagues. At the end of a season, the best players get a message with rewards, and a title for the next season.
class GrandTournament {
 public:
  explicit GrandTournament(Service& service);

  void AddPoints(std::int64_t player, std::int64_t points);

  data::GrandTournamentResponse GetSummary(std::int64_t player);

  /// Returns the leaderboard of a group. If `groupId` is empty, picks the player's own group, or the first one if the
  /// player has none.
  data::GrandTournamentLeaderboardResponse GetLeaderboard(std::int64_t player, const std::string& groupId);

  /// Returns nothing if the player has no points.
  std::optional<data::GrandTournamentPlace> GetPlace(std::int64_t player);

  /// Sends rewards to the best players, and deletes all points. Called in the transaction that ends the season.
  void EndSeason();

 private:
  struct Member {
    std::int64_t player = 0;
    std::int64_t points = 0;
  };
  using Standings = std::vector<Member>;  // sorted by place

  Standings GetStandings() const;
  static int PlaceOf(const Standings& standings, std::int64_t player);  // 0 if there is none

  /// Returns "none" if the place is behind the last group, or if it is 0, which means that the player has no place.
  static std::string GetGroupId(int place);

  std::int64_t SeasonEndTime() const;  // 0 if there is no season
  data::GrandTournamentLeaderboardPlayerResponse RowOf(const Standings& standings, int place) const;
  void SendReward(std::int64_t player, int place, const GrandTournamentGroup& group);

  Service& _service;
  Database& _database;
};

}  // namespace service
